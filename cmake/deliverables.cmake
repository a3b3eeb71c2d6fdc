# Programs and shared libraries: each is a list of folders and one file of its own.
