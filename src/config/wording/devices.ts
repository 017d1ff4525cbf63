import type { Texts } from './texts.ts';

/** Devices: their controls, pages and settings. */
export const deviceTexts = {
  // Controls of the tile
  UpTag: ['Up', 'Hoch'],
  DownTag: ['Down', 'Runter'],
  DoorNotLockedTag: ['“{0}” was not locked', '„{0}“ wurde nicht verriegelt'],
  DoorNotUnlockedTag: ['“{0}” was not unlocked', '„{0}“ wurde nicht entriegelt'],
  DoorTryAgainTag: ['Please try again.', 'Bitte versuchen Sie es noch einmal.'],
  DoorSilentTag: ['“{0}” did not answer', '„{0}“ hat nicht geantwortet'],
  DoorCheckTag: ['Check whether it is locked.', 'Bitte prüfen Sie, ob die Tür verriegelt ist.'],
  DeleteDigitTag: ['Delete the last digit', 'Letzte Ziffer löschen'],
  StateStillLoadingTag: ['Loading', 'Wird geladen'],

  // List, page and facts
  Location: ['Room', 'Raum'],
  DeviceTypeTitle: ['Use', 'Verwendung'],
  NoDeviceInstalled: ['No devices yet', 'Noch keine Geräte'],
  IntegratedDevicesTag: ['Works together with', 'Arbeitet zusammen mit'],
  DeviceInfo: ['About this device', 'Über dieses Gerät'],
  Help: ['Help', 'Hilfe'],
  OnlineHelpTag: ['Open the online help', 'Online-Hilfe öffnen'],
  Firmware: ['Firmware', 'Firmware'],
  UpdateButtonTag: ['Update', 'Aktualisieren'],
  DeviceUpdateFailedTag: [
    'The update was not started. Please try again.',
    'Die Aktualisierung wurde nicht gestartet. Bitte versuchen Sie es noch einmal.',
  ],
  SerialNumber: ['Serial number', 'Seriennummer'],

  // Settings
  DeviceSettings: ['Device settings', 'Geräteeinstellungen'],
  StateSettings: ['State settings', 'Zustandseinstellungen'],
  DeviceNameTag: ['Name', 'Name'],
  DeviceNamePlaceholderText: ['For example: Reading lamp', 'Zum Beispiel: Leselampe'],
  DeviceTypeTag: ['Use', 'Verwendung'],
  DeviceSettingsChangeDeviceType: ['What is the device used as?', 'Wozu dient das Gerät?'],
  DeviceSettingsSelectNewDevice: ['Choose the use', 'Verwendung wählen'],
  DeviceActivityLog: ['History', 'Verlauf'],
  EnableTag: ['Keep the history', 'Verlauf führen'],
  DeleteButtonTag: ['Remove', 'Entfernen'],
  CheckDataValidationTag: ['Checking your entries …', 'Ihre Angaben werden geprüft …'],
  AdditionalSettingsSaveMessageTag: [
    'Saving further settings …',
    'Weitere Einstellungen werden gespeichert …',
  ],
  AdditionalSettingsUpdateMessageTag: ['Updating the heating …', 'Die Heizung wird angepasst …'],
  SaveCapabilityMessageTag: ['Saving the settings …', 'Die Einstellungen werden gespeichert …'],
  SaveDeviceMessageTag: ['Saving the device …', 'Das Gerät wird gespeichert …'],
  DeviceDeleteConfirmTitleTag: ['Remove this device?', 'Gerät entfernen?'],
  DeviceDeleteConfirmBodyTag: [
    'The device leaves your home. Rules that use it may stop working.',
    'Das Gerät wird aus Ihrem Zuhause entfernt. Regeln, die es verwenden, funktionieren dann möglicherweise nicht mehr.',
  ],
  ProceedDeleteButtonCaptionTag: ['Remove', 'Entfernen'],
  CancelDeleteButtonCaptionTag: ['Cancel', 'Abbrechen'],
  StateDeleteConfirmTitleTag: ['Remove this state?', 'Zustand entfernen?'],
  StateDeleteConfirmBodyTag: [
    'Rules that use it may stop working.',
    'Regeln, die ihn verwenden, funktionieren dann möglicherweise nicht mehr.',
  ],
  DeleteDeviceMessageTag: ['Removing …', 'Wird entfernt …'],
  ConfirmationWaitingMessageTag: ['Waiting for your central unit …', 'Warten auf Ihre Zentrale …'],
  DeviceSaveError: ['Not saved', 'Nicht gespeichert'],
  InclusionFailedMaximumDeviceTagInSameLocation: [
    'This room has as many of these devices as it can hold. Choose another room.',
    'In diesem Raum sind schon so viele Geräte dieser Art, wie möglich sind. Bitte wählen Sie einen anderen Raum.',
  ],
  HeatingCircuitAssignmentTitleTag: ['Check the heating circuits', 'Heizkreise prüfen'],
  HeatingCircuitAssignmentBodyTag: [
    'The heating circuits of this room have changed. Please check them in the settings of your heating system.',
    'Die Heizkreise dieses Raums haben sich geändert. Bitte prüfen Sie sie in den Einstellungen Ihrer Heizungsanlage.',
  ],

  // Choosing and making a room
  DeviceLocation: ['Where is the device?', 'Wo steht das Gerät?'],
  ChangeDeviceLocation: ['Choose the room', 'Raum wählen'],
  MyLocations: ['My rooms', 'Meine Räume'],
  AddLocations: ['Add a room', 'Raum hinzufügen'],
  NameNotFound: ['Without a name', 'Ohne Namen'],
  selectDeviceLocation: ['New room', 'Neuer Raum'],
  AddDeviceUniqueName: [
    'Give the room a name that no other room has.',
    'Geben Sie dem Raum einen Namen, den noch kein anderer hat.',
  ],
  DuplicateLocationName: [
    'There is already a room with this name.',
    'Einen Raum mit diesem Namen gibt es schon.',
  ],
  ErrorWhenSavingLocation: [
    'The room could not be saved. Please try again.',
    'Der Raum konnte nicht gespeichert werden. Bitte versuchen Sie es noch einmal.',
  ],

  // Pictures and films
  ErrorImageTag: ['There is no picture', 'Es gibt kein Bild'],
  'image is corrupt or unavailable': ['Picture of the camera', 'Bild der Kamera'],
  PicturesFailedTag: ['The pictures could not be loaded', 'Die Bilder konnten nicht geladen werden'],
  CameraTag: ['Cameras', 'Kameras'],
  ChooseCamera: ['Choose a camera', 'Kamera wählen'],
  SelectedCameras: ['Camera', 'Kamera'],
  ArchiveTag: ['All pictures', 'Alle Bilder'],
  ImageArchiveTag: ['Pictures', 'Bilder'],
  DeletePictureTag: ['Delete this picture?', 'Dieses Bild löschen?'],
  DownloadSuccessful: ['The picture is saved', 'Das Bild ist gespeichert'],
  NoNewPictureTag: [
    'The camera did not take a new picture. Please try again.',
    'Die Kamera hat kein neues Bild aufgenommen. Bitte versuchen Sie es noch einmal.',
  ],
  DownloadFail: ['The picture could not be saved', 'Das Bild konnte nicht gespeichert werden'],
  Accessibility_Pending_Animation: ['Pictures are loading', 'Bilder werden geladen'],
  SmartActionVideoDescription: ['Watch the film', 'Film ansehen'],
  BrowserSupportWarning: ['This device cannot play the film.', 'Dieses Gerät kann den Film nicht abspielen.'],
} satisfies Texts;
