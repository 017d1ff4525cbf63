import type { Texts } from './texts.ts';

/** Names and notices that the stores give. */
export const storeTexts = {
  HomeAwayStateName: ['At home', 'Zu Hause'],
  VacationStateName: ['Vacation', 'Urlaub'],
  MouldAbstractStateName: ['Drier air outside', 'Draußen trockener'],
  MigrationLoading: ['Getting your new central unit ready …', 'Ihre neue Zentrale wird vorbereitet …'],
  RegistrationErrorTitle: ['That did not work', 'Das hat nicht geklappt'],
  CameraNameEmptyText: ['Camera', 'Kamera'],
  ServiceAppNamePrefix: ['the service', 'der Dienst'],
  RemovedDeviceName: ['Removed device', 'Entferntes Gerät'],
  CustomScenario_Rule: ['Part', 'Abschnitt'],
} satisfies Texts;
