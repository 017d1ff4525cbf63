import { generalStatic } from '../../src/config/generalStatic.ts';
import type { RuleDto, TriggerDto } from '../../src/records/ruleRecords.ts';
import { isDrierOutside } from '../../src/templates/mouldProtection/waterContent.ts';
import { idOf } from '../home/chance.ts';
import { type Home, idOfLink } from '../home/home.ts';
import { day, offsetOf } from '../home/localTime.ts';
import { compare, constant, type partsOf, type RuleSet } from './ruleParts.ts';

const { EVENT_TYPE_STATE_TYPE, mouldConverterDeviceKeys, PRODUCT_TYPE, TEMPLATE_ID, TRIGGER_TYPE } =
  generalStatic;

type Parts = ReturnType<typeof partsOf>;

/** Records as the app's wizards write them. They reopen there, with the answers that they were made from. */
export function makeWizardRules(
  home: Home,
  { act, linkOf, when }: Parts,
  stored: (time: string) => string,
): RuleSet[] {
  const deviceOf = (name: string) =>
    [...home.devices.values()].find(({ config }) => config.name === name)?.id ?? '';

  function mouldProtection(): RuleSet[] {
    const sources = [
      ...linkOf('Bathroom', 'RoomTemperature'),
      ...linkOf('Bathroom', 'RoomHumidity'),
      ...linkOf('Weather station', 'TemperatureSensor'),
      ...linkOf('Weather station', 'HumiditySensor'),
    ];
    const state = 'Drier air outside';
    const [target] = linkOf(state, 'BooleanStateActuator');
    if (sources.length < 4 || !target) return [];
    const [temperatureId, humidityId, outsideTemperature, outsideHumidity] = sources.map(idOfLink);
    const outside = { temperatureId: outsideTemperature, humidityId: outsideHumidity };
    const notice = {
      notificationBody: 'The air outside is drier. Time to open a window',
      recipientAccountNames: ['anna.berg'],
      sendLimitCount: 100,
      sendLimitInterval: 'Month',
    };
    return [
      {
        name: 'Fresh air for the bathroom',
        description: 'Says when to open the window.',
        category: 'ClimateId',
        // In summer nobody needs it.
        off: true,
        tags: {
          [TEMPLATE_ID]: 'MouldProtection',
          [mouldConverterDeviceKeys.VRCCIndoor_ID]: deviceOf('Bathroom'),
          [mouldConverterDeviceKeys.VRCCOutdoor_ID]: deviceOf('Weather station'),
          [mouldConverterDeviceKeys.VariableActuator_ID]: deviceOf(state),
          [mouldConverterDeviceKeys.Notification_ID]: deviceOf('Notifications'),
        },
        rules: [
          {
            triggers: sources.map((source) => ({
              type: TRIGGER_TYPE.EVENT,
              eventType: EVENT_TYPE_STATE_TYPE,
              source,
              conditions: [],
            })),
            actions: [
              {
                id: idOf('action drier air'),
                type: 'SetState',
                target,
                namespace: PRODUCT_TYPE.CORE,
                params: { value: isDrierOutside({ temperatureId, humidityId }, outside) },
              },
            ],
          },
          {
            triggers: when(state, 'BooleanStateActuator', [compare('Equal', 'value', true)]),
            actions: act(
              'Notifications',
              'NotificationMessage',
              'SendNotification',
              notice,
              'NotificationSender.ORX',
            ),
          },
        ],
      },
    ];
  }

  function livedInLook(): RuleSet {
    const [source] = linkOf(home.unitDevice.config.name!, 'VirtualResident');
    const trigger = (subtype: string, properties: object, tags = {}): TriggerDto => ({
      type: TRIGGER_TYPE.CUSTOM,
      subtype,
      source,
      namespace: PRODUCT_TYPE.CORE,
      properties,
      tags,
    });
    const today = Math.floor((Date.now() + offsetOf(home)) / day) * day - offsetOf(home);
    const bounds = [today, today + 14 * day - 1].map((time) => constant(new Date(time).toISOString()));
    const now = { type: 'GetCurrentDateTime', params: {} };
    const leftOp = { type: 'InBetween', params: { operand: now, leftOp: bounds[0], rightOp: bounds[1] } };
    const constraints = [{ type: 'Equal', params: { leftOp, rightOp: constant(true) } }];

    const rulesOf = (lamp: string, type: string, state: string, values: unknown[]): Partial<RuleDto>[] => {
      const [morning, evening] = ['morning', 'evening'].map((span) => idOf(`${lamp} ${span}`));
      const span = { startTime: stored('06:00:00'), endTime: stored('08:00:00'), maxSwitchCount: 1 };
      const late = { startTime: stored('19:00:00'), endTime: stored('22:30:00'), maxSwitchCount: 1 };
      const after = { minDelayTime: 600, maxDelayTime: 3600 };
      const triggers = [
        [
          trigger('Initiator', { id: morning, ...span }, { virtualResidentMorningTimespan: 'true' }),
          trigger('Initiator', { id: evening, ...late }),
        ],
        [morning, evening].map((id) => trigger('Follower', { masterTriggerId: id, ...after })),
      ];
      return triggers.map((own, index) => ({
        triggers: own,
        constraints,
        actions: linkOf(lamp, type).map((target) => ({
          id: idOf(`${lamp} ${index}`),
          type: 'SetState',
          target,
          namespace: PRODUCT_TYPE.CORE,
          params: { [state]: constant(values[index]) },
        })),
      }));
    };
    return {
      name: 'Lived-in look',
      description: 'Light in the morning and in the evening while the family is away.',
      category: 'SecurityId',
      off: true,
      tags: { [TEMPLATE_ID]: 'VirtualResident' },
      rules: [
        ...rulesOf('Floor lamp', 'SwitchActuator', 'onState', [true, false]),
        ...rulesOf('Reading lamp', 'DimmerActuator', 'dimLevel', [100, 0]),
      ],
    };
  }

  return [...mouldProtection(), livedInLook()];
}
