#include "exchanger/single_phase/oil_cooler_train.h"

#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>
#include <vector>

#include "exchanger/catalogue/model_loading.h"
#include "exchanger/run_state.h"
#include "exchanger/single_phase/oil_cooler_train_list.h"
#include "exchanger/single_phase/single_phase_engine.h"
#include "records/instances.h"

using namespace exchanger;
using records::SinglePhaseDuty;

namespace {

constexpr int oil_side = 0, coolant_side = 1;

namespace flow_kind = records::flow_kind;
namespace unknown = records::unknown;

constexpr Position position = Position::high_oil_cooler;

class OilCoolerTrain : public testing::Test {
 protected:
  void SetUp() override {
    std::filesystem::remove("H_oilc_serial.tmp");
    records::reset_records();
    forget_run_state();
    records::poller_state.data_path = DATA_FOLDER "/";
    records::stage_data.stage.high.oil_number = 353;
    Text<20> class_code;
    LoadFailure detail;
    Status status = -1;
    load_model(position, "XOCS", "212440", class_code, detail, status);
    ASSERT_EQ(status, 0);
    duty.tube_side = 2;
    duty.number = 1;
    duty.medium[oil_side] = 353;
    duty.medium[coolant_side] = 200;
    duty.companion_value[oil_side] = 100;
    duty.fouling[coolant_side] = 0.0001f;
    duty.flow_kind[oil_side] = duty.flow_kind[coolant_side] = flow_kind::volume;
    duty.flow[oil_side] = 0.003f;
    duty.flow[coolant_side] = 0.003f;
    duty.inlet_temperature[oil_side] = 80;
    duty.inlet_temperature[coolant_side] = 25;
    duty.rating_unknown[oil_side] = duty.rating_unknown[coolant_side] = unknown::outlet;
  }
  void TearDown() override { std::filesystem::remove("H_oilc_serial.tmp"); }

  Status rate(int shells) {
    Status status = -1;
    rate_oil_cooler_train(shells, 21, position, duty, first, status);
    return status;
  }

  SinglePhaseDuty duty;
  Int first = 0;
};

TEST_F(OilCoolerTrain, EachShellAgreesWithTheSingleRating) {
  ASSERT_EQ(rate(3), 0);
  EXPECT_EQ(first, 2);
  TrainHeader header;
  ASSERT_EQ(read_train_header(position, header), 0);
  EXPECT_EQ(header.last_record, 4);
  EXPECT_EQ(header.first_of_group, 2);

  TrainShell shell[3];
  double total = 0;
  for (int i = 0; i < 3; ++i) {
    ASSERT_EQ(read_train_shell(position, first + i, shell[i]), 0);
    total += shell[i].capacity;
    const double oil_heat = shell[i].oil_flow * shell[i].fluid[oil_side].density *
                            shell[i].fluid[oil_side].heat_capacity * (shell[i].oil_inlet - shell[i].oil_outlet);
    EXPECT_NEAR(shell[i].capacity, oil_heat, 0.005 * oil_heat);
    SinglePhaseDuty alone = duty;
    alone.flow[oil_side] = shell[i].oil_flow;
    alone.flow[coolant_side] = shell[i].coolant_flow;
    alone.inlet_temperature[oil_side] = shell[i].oil_inlet;
    alone.inlet_temperature[coolant_side] = shell[i].coolant_inlet;
    alone.outlet_temperature[oil_side] = alone.outlet_temperature[coolant_side] = 0;
    SideVerdict verdict[2];
    Status status = -1;
    rate_single_phase_exchanger(position, alone, verdict, status);
    ASSERT_EQ(status, 0);
    EXPECT_NEAR(shell[i].capacity, alone.capacity, 0.02 * alone.capacity) << i;
    EXPECT_NEAR(shell[i].overall_k, alone.overall_k, 0.02 * alone.overall_k) << i;
    EXPECT_NEAR(shell[i].head[oil_side], alone.pressure_drop[oil_side], 0.02 * alone.pressure_drop[oil_side]) << i;
    EXPECT_NEAR(shell[i].nozzle_velocity[2], alone.nozzle_velocity[2], 0.01);
  }
  // Counterflow: the oil enters the last shell, the coolant the first.
  EXPECT_EQ(shell[2].oil_inlet, 80);
  EXPECT_EQ(shell[0].coolant_inlet, 25);
  EXPECT_FLOAT_EQ(shell[1].oil_inlet, shell[2].oil_outlet);
  EXPECT_FLOAT_EQ(shell[1].coolant_inlet, shell[0].coolant_outlet);
  EXPECT_FLOAT_EQ(duty.outlet_temperature[oil_side], shell[0].oil_outlet);

  EXPECT_NEAR(duty.capacity, total, 0.001 * total);
  EXPECT_NEAR(duty.pressure_drop[oil_side], shell[0].head[oil_side] + shell[1].head[oil_side] + shell[2].head[oil_side],
              0.001);
  EXPECT_GT(duty.pressure_drop[coolant_side],
            shell[0].head[coolant_side] + shell[1].head[coolant_side] + shell[2].head[coolant_side]);
}

TEST_F(OilCoolerTrain, FindsTheCoolantFlow) {
  duty.rating_unknown[coolant_side] = unknown::flow;
  duty.flow[coolant_side] = 0;
  duty.outlet_temperature[coolant_side] = 32;
  duty.flow_kind[coolant_side] = flow_kind::mass;
  ASSERT_EQ(rate(2), 0);
  EXPECT_NEAR(duty.outlet_temperature[coolant_side], 32, 0.1);
  EXPECT_NEAR(duty.flow[coolant_side] * duty.heat_capacity[coolant_side] * 7, duty.capacity, 0.02 * duty.capacity);
  const SinglePhaseDuty found = duty;

  // The same train from its other end.
  duty.rating_unknown[coolant_side] = unknown::inlet;
  duty.inlet_temperature[coolant_side] = 0;
  ASSERT_EQ(rate(2), 0);
  EXPECT_NEAR(duty.inlet_temperature[coolant_side], 25, 0.2);
  EXPECT_NEAR(duty.capacity, found.capacity, 0.01 * found.capacity);
  EXPECT_EQ(first, 4) << "each train gets its own records";
}

TEST_F(OilCoolerTrain, RefusalsHaveTheirStatus) {
  struct Case {
    const char* about;
    int shells;
    void (*change)(SinglePhaseDuty&);
    Status status;
  };
  const Case cases[] = {
      {"one shell is no train", 1, [](SinglePhaseDuty&) {}, 1},
      {"oil inlet unknown", 2, [](SinglePhaseDuty& d) { d.rating_unknown[oil_side] = unknown::inlet; }, 1},
      {"oil flow unknown", 2, [](SinglePhaseDuty& d) { d.rating_unknown[oil_side] = unknown::flow; }, 2},
      {"no oil", 2, [](SinglePhaseDuty& d) { d.flow[oil_side] = 0; }, 2},
      {"no number", 2, [](SinglePhaseDuty& d) { d.flow[oil_side] = NAN; }, 2},
      {"unknown coolant", 2, [](SinglePhaseDuty& d) { d.medium[coolant_side] = 250; }, 3},
      {"coolant near freezing", 2,
       [](SinglePhaseDuty& d) { d.inlet_temperature[coolant_side] = -3, d.density[coolant_side] = 1000; }, 4},
      {"no tube side", 2, [](SinglePhaseDuty& d) { d.tube_side = 3; }, 5},
      {"coolant warmer than the oil can make it", 2,
       [](SinglePhaseDuty& d) {
         d.rating_unknown[coolant_side] = unknown::flow, d.outlet_temperature[coolant_side] = 90;
       },
       1},
  };
  const SinglePhaseDuty usual = duty;
  for (const Case& c : cases) {
    duty = usual;
    c.change(duty);
    EXPECT_EQ(rate(c.shells), c.status) << c.about;
    EXPECT_EQ(duty.capacity, 0) << c.about;
  }
}

TEST_F(OilCoolerTrain, ListIsReadBackByItsHeader) {
  TrainShell shell;
  TrainHeader header;
  EXPECT_EQ(read_train_header(position, header), 1) << "no list yet";
  EXPECT_EQ(append_train(position, {}), 2);
  ASSERT_EQ(read_train_header(position, header), 0);
  EXPECT_EQ(header.last_record, 1);
  const std::vector<TrainShell> train(3);
  EXPECT_EQ(append_train(position, train), 2);
  EXPECT_EQ(append_train(position, train), 5);
  EXPECT_EQ(std::filesystem::file_size("H_oilc_serial.tmp"), 7 * 300u);
  ASSERT_EQ(write_train_header(position, {7, 2}), 0);
  ASSERT_EQ(read_train_header(position, header), 0);
  EXPECT_EQ(header.first_of_group, 2);
  EXPECT_EQ(read_train_shell(position, 8, shell), 1);
  EXPECT_EQ(read_train_shell(position, 1, shell), 1) << "the header is no shell";
}

}  // namespace
