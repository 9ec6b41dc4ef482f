// A fresh world for each test: a fixed clock, seeded dice, stores in memory, no network.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

class WorldTest : public testing::Test {};
