#pragma once
#include <span>

#include "platform/drawing.h"

// Artwork of the logo as lists of corners: x, y; y grows upwards.

namespace poller::logo_shapes {

using platform::Point;

// The emblem, in an area of x 5 to 30 and y 9.2 to 26.18.

constexpr Point ice_behind[] = {
    {10.6f, 12.55f},  {13.813f, 12.55f}, {13.813f, 17.908f}, {13.45f, 18.35f}, {13.2f, 19.05f},
    {12.95f, 19.3f},  {12.75f, 20.1f},   {12.4f, 20.45f},    {12.2f, 21.2f},   {11.85f, 21.45f},
    {11.65f, 22.05f}, {11.35f, 22.2f},   {11.15f, 22.75f},   {10.85f, 22.85f}, {10.6f, 23.11f},
};

constexpr Point ice_in_front[] = {
    {19.66f, 14.017f}, {21.865f, 13.258f}, {22.6f, 13.75f}, {23.15f, 13.45f},
    {23.9f, 13.95f},   {24.4f, 13.3f},     {24.4f, 12.5f},  {19.66f, 12.5f},
};

constexpr Point body[] = {
    {20.682f, 12.5f},  {20.72f, 12.72f}, {20.62f, 12.95f},  {20.42f, 13.12f}, {20.36f, 13.7f},  {20.4f, 14.5f},
    {20.52f, 15.3f},   {20.72f, 16.1f},  {20.98f, 16.9f},   {21.2f, 17.65f},  {21.38f, 18.35f}, {21.6f, 18.95f},
    {21.95f, 19.45f},  {22.35f, 19.85f}, {22.8f, 20.2f},    {23.2f, 20.55f},  {23.45f, 20.95f}, {23.558f, 21.4f},
    {23.53f, 21.75f},  {23.36f, 21.93f}, {23.0f, 22.02f},   {22.6f, 22.1f},   {22.25f, 22.2f},  {21.95f, 22.32f},
    {21.6f, 22.38f},   {21.25f, 22.34f}, {21.08f, 22.431f}, {20.82f, 22.4f},  {20.7f, 22.15f},  {20.4f, 21.85f},
    {19.95f, 21.55f},  {19.4f, 21.3f},   {18.7f, 21.12f},   {17.9f, 21.05f},  {17.0f, 21.08f},  {16.1f, 21.05f},
    {15.2f, 20.9f},    {14.3f, 20.6f},   {13.5f, 20.1f},    {12.85f, 19.4f},  {12.38f, 18.6f},  {12.08f, 17.75f},
    {11.927f, 16.85f}, {11.97f, 16.0f},  {12.15f, 15.2f},   {12.35f, 14.4f},  {12.38f, 13.7f},  {12.3f, 13.1f},
    {12.42f, 12.7f},   {12.8f, 12.5f},   {14.4f, 12.5f},    {16.0f, 12.5f},   {17.62f, 12.5f},  {19.2f, 12.5f},
};

// Lines of the legs inside the body.
constexpr Point fore_leg[] = {
    {19.692f, 12.5f}, {19.73f, 12.72f}, {19.62f, 12.93f}, {19.42f, 13.08f}, {19.34f, 13.7f}, {19.32f, 14.4f},
    {19.36f, 15.1f},  {19.45f, 15.75f}, {19.6f, 16.4f},   {19.8f, 17.0f},   {20.05f, 17.5f},
};
constexpr Point belly[] = {
    {17.62f, 12.5f}, {17.78f, 13.1f},  {17.86f, 13.8f}, {17.84f, 14.5f}, {17.7f, 15.1f},  {17.4f, 15.5f},
    {16.95f, 15.7f}, {16.45f, 15.72f}, {15.95f, 15.6f}, {15.5f, 15.3f},  {15.2f, 14.85f},
};
constexpr Point hind_leg[] = {
    {17.03f, 12.5f}, {17.05f, 12.75f}, {16.9f, 12.95f}, {16.6f, 13.08f}, {16.35f, 13.5f},
    {16.1f, 14.0f},  {15.75f, 14.45f}, {15.45f, 14.7f}, {15.2f, 14.85f},
};

// The eyelid, in an area of x 5 to 30 and y 7 to 28.
constexpr Point lid[] = {{21.92854f, 20.18513f}, {22.28001f, 20.43818f}, {22.8232f, 20.69123f},
                         {23.17467f, 21.00755f}, {22.59953f, 20.97592f}, {21.92854f, 20.18513f}};
constexpr Point lid_corner[] = {{22.99f, 20.99f}, {22.96f, 21.11f}, {22.92f, 20.985f}};

// The letters, 37 wide and 9 high. An inner part lies in its letter and takes away from it. The ring that follows them
// is computed.

constexpr Point letter_f[] = {{0, 0},       {1.4f, 0},    {1.4f, 3.8f}, {4, 3.8f}, {4, 5.1f},
                              {1.4f, 5.1f}, {1.4f, 7.7f}, {5, 7.7f},    {5, 9},    {0, 9}};
constexpr Point letter_r[] = {{6.6f, 0},     {11.2f, 0}, {11.2f, 2.9f}, {10.5f, 4.1f},
                              {11.2f, 5.3f}, {11.2f, 8}, {10.2f, 9},    {6.6f, 9}};
constexpr Point bowl_of_r[] = {{8, 5}, {9.4f, 5}, {9.8f, 5.4f}, {9.8f, 7.3f}, {9.4f, 7.7f}, {8, 7.7f}};
constexpr Point legs_of_r[] = {{8, 0}, {9.8f, 0}, {9.8f, 3.1f}, {9.4f, 3.7f}, {8, 3.7f}};
constexpr Point letter_i[] = {{13, 0}, {17, 0}, {17, 1.3f}, {15.7f, 1.3f}, {15.7f, 7.7f}, {17, 7.7f},
                              {17, 9}, {13, 9}, {13, 7.7f}, {14.3f, 7.7f}, {14.3f, 1.3f}, {13, 1.3f}};
constexpr Point letter_g[] = {{19.8f, 0},    {23.4f, 0}, {24.4f, 1},    {24.4f, 4.9f}, {21.8f, 4.9f}, {21.8f, 3.6f},
                              {23, 3.6f},    {23, 1.3f}, {20.2f, 1.3f}, {20.2f, 7.7f}, {23, 7.7f},    {23, 6.4f},
                              {24.4f, 6.4f}, {24.4f, 8}, {23.4f, 9},    {19.8f, 9},    {18.8f, 8},    {18.8f, 1}};
constexpr float last_r = 25.8f;  // how much further to the right the second R stands

}  // namespace poller::logo_shapes
