/** Longest texts and highest numbers of input fields, named by what they allow. */
export const inputLimits = {
  max6CharacterLimitation: 6,
  max8CharacterLimitation: 8,
  max32CharacterLimitation: 32,
  max64CharacterLimitation: 64,
  max160CharacterLimitation: 160,

  /** Tariffs of meters, in euros; prices and compensation per unit of consumption. */
  maxValueForPrepayment: 9999,
  maxValueForStandingChange: 999,
  maxValueForUnitPrice: 99,
  maxValueForCompensation: 99,
};
