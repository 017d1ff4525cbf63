/** What the rule editor, the wizards, the unit and the plug-ins call the parts of a rule. */
export const ruleVocabulary = {
  OPERATOR_EQUAL: 'Equal',
  OPERATOR_BETWEEN: 'Between',
  /** Ends the id of a behaviour that no plug-in declares; also the tag of its text. */
  OPERATOR_UNKNOWN: 'UnknownOperator' as const,
  /** Part of the ids of triggers that fire at every change of a state. */
  WHEN_STATE_CHANGES_ID: 'WhenStateChanges',

  /** Tags of parts of a rule that a plug-in wrote. */
  PLUGIN_BEHAVIOUR_ID: 'PluginBehaviourId',
  PLUGIN_STATE_NAME: 'PluginStateName',
  DEVICE_CHILDREN_ONE_BY_ONE: 'DeviceChildrenOneByOne',

  /** Tags that lead from a rule back to its template. */
  TEMPLATE_ID: 'TemplateId',
  TEMPLATE_RULE_ID: 'TemplateRuleId',
  TEMPLATE_STEP_ID: 'TemplateStepId',
  TEMPLATE_GROUP_ID: 'TemplateGroupId',
  TEMPLATE_BEHAVIOUR_ID: 'TemplateBehaviourId',
  TEMPLATE_BASE_TEMPERATURE_ID: 'TemplateBaseTemperature',

  /** Capability classes whose device says nothing to the user. */
  NO_VISIBLE_DEVICES: ['NotificationMessage', 'VirtualResident'],
  /** The plug-in that offers states to add. */
  ADD_VARIABLE_ACTUATOR_PRODUCT_ID: 'States',
  /** With it, a saved rule leads to the page of its outcome in place of its summary. */
  NoCategoryFlag: false,
  POSITIVE_FEEDBACK_ERROR_PARAMETER: 'error',
  POSITIVE_FEEDBACK_TIMEOUT_PARAMETER: 'timeout',

  VIEW_TYPE: { EditView: 'EditView', SummaryView: 'SummaryView' },

  ECO_OVERWRITE: { HeatingSystemDeviceId: 'HeatingSystemDeviceId' },

  windowReductionKeys: { locationId: 'LocationId' },
  WINDOW_REDUCTION_LOCATION_TYPE: { Heating: 'Heating', WindowsAndDoors: 'WindowsAndDoors' },

  mouldConverterDeviceKeys: {
    VRCCIndoor_ID: 'VRCCIndoor_ID',
    VRCCOutdoor_ID: 'VRCCOutdoor_ID',
    SwitchActuator_ID: 'SwitchActuator_ID',
    VariableActuator_ID: 'VariableActuator_ID',
    Notification_ID: 'Notification_ID',
  },
  /** In the order in which the wizard lists them. */
  MOULD_PROTECTION_LOCATION_TYPE: {
    Fan: 'Fan',
    Inside: 'Inside',
    Outside: 'Outside',
    Notification: 'Notification',
  },

  /** The place of a day is its bit in the mask of weekdays. */
  heatingRoomOptions: {
    AllDays: ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Sunday'] as const,
  },
  /** Hours of a day. The time slider stands on each step, so each needs its label. */
  heatingRoomInterval: { START_HOUR: 0, END_HOUR: 24 },
  heatingRoomTime: { min: 0, max: 24, step: 0.5 },
};
