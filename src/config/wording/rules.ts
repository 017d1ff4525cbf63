import type { Texts } from './texts.ts';

/** Rules, their parts and their wizards. */
export const ruleTexts = {
  CustomScenario_InvalidNotification: ['Something is missing in this rule', 'In dieser Regel fehlt etwas'],
  Accessibility_Play_Scenario: ['Run', 'Ausführen'],
  /** Only heard. */
  RuleStartedTag: ['Started', 'Gestartet'],
  RuleNotStartedTag: [
    'The rule was not started. Please try again.',
    'Die Regel wurde nicht gestartet. Bitte versuchen Sie es noch einmal.',
  ],

  // Lists
  ScenariosAZ: ['A to Z', 'A bis Z'],
  ScenariosCategories: ['By category', 'Nach Kategorie'],
  NoScenariosTag: ['No rules yet', 'Noch keine Regeln'],
  NoScenariosForCategory: ['No rules yet', 'Noch keine Regeln'],
  CustomScenariosNoCategory: ['Without a category', 'Ohne Kategorie'],
  RecommendedScenariosTag: ['Recommended', 'Empfohlen'],
  PredefinedScenariosHeaderTag: ['Choose a template', 'Vorlage wählen'],
  AddScenario_CustomScenarios: ['Or build your own', 'Oder selbst bauen'],
  AddScenario_SetUpCustomScenarios: [
    'You choose what starts the rule and what happens then.',
    'Sie wählen, was die Regel startet und was dann geschieht.',
  ],
  AddScenario_CreateScenario: ['Build a rule', 'Regel bauen'],

  'PredefinedScenarios.CreateScenarioTag': ['Use this template', 'Vorlage verwenden'],
  'PredefinedScenarios.LastPage.HeadlineTag': ['Nothing that fits?', 'Nichts Passendes dabei?'],
  AddScenario_CreateTemplateScenarioHeadlineTag: ['Other templates', 'Andere Vorlagen'],
  AddScenario_CreateTemplateScenarioSublineTag: [
    'Look in another category.',
    'Sehen Sie in einer anderen Kategorie nach.',
  ],
  AddScenario_CreateCustomScenarioHeadlineTag: ['Your own rule', 'Eigene Regel'],
  AddScenario_CreateCustomScenarioSublineTag: [
    'You choose what starts it and what happens then.',
    'Wählen Sie selbst, was sie startet und was dann geschieht.',
  ],

  // The editor
  CustomScenario_YourScenario: ['Your rule', 'Ihre Regel'],
  CustomScenario_When: ['When', 'Wenn'],
  CustomScenario_Then: ['Then', 'Dann'],
  CustomScenario_Nothing: ['Nothing yet', 'Noch nichts'],
  CustomScenario_Or: ['Or', 'Oder'],
  CustomScenario_And: ['And', 'Und'],
  CustomScenario_DefineTriggers: ['What starts the rule?', 'Was startet die Regel?'],
  CustomScenario_Build: ['Choose', 'Auswählen'],
  CustomScenario_DefineActions: ['What happens then?', 'Was geschieht dann?'],
  CustomScenario_ActionBuild: ['Choose', 'Auswählen'],
  CustomScenario_AddTriggerOrCondition: ['Add a trigger or condition', 'Auslöser oder Bedingung hinzufügen'],
  CustomScenario_AddAction: ['Add an action', 'Aktion hinzufügen'],
  CustomScenario_AddAnotherRule: ['Add another part', 'Weiteren Abschnitt hinzufügen'],
  CustomScenario_NoTriggersError: [
    'Conditions start nothing by themselves. Add a trigger.',
    'Bedingungen allein starten nichts. Fügen Sie einen Auslöser hinzu.',
  ],
  CustomScenario_AddDelay: ['Add a delay', 'Verzögerung hinzufügen'],
  /** Followed by a time. */
  CustomScenario_Delay: ['After', 'Nach'],
  CustomScenario_AddFreezeTime: ['Add a pause after each run', 'Pause nach jedem Lauf hinzufügen'],
  /** Followed by a time. */
  CustomScenario_FreezeTime: ['Pause after each run: ', 'Pause nach jedem Lauf: '],
  CustomScenario_Devices: ['devices', 'Geräte'],
  /** Where a device would stand, for the clock and the sun: "Sun, at home, sets". */
  CustomScenarioDevicesNotApplicableTag: ['here', 'hier'],
  CustomScenario_MultipleValues: ['different values', 'verschiedene Werte'],
  CustomScenario_Next: ['Continue', 'Weiter'],
  ExitScenarioCreation: ['Leave without saving?', 'Ohne Speichern verlassen?'],
  ExitScenarioCreationTag: ['With OK, your changes are lost.', 'OK verwirft Ihre Änderungen.'],
  NotSupportedBehaviourTitleTag: ['Not supported', 'Nicht unterstützt'],
  NotSupportedBehaviourTextTag: [
    'This was made with another app. It stays as it is, and you can change the rest of the rule.',
    'Das wurde mit einer anderen App erstellt. Es bleibt, wie es ist, und Sie können den Rest der Regel ändern.',
  ],
  LostConditionTitleTag: ['Device removed', 'Gerät entfernt'],
  LostConditionTextTag: [
    'To save changes to the rule, delete this condition. Without it, the rule acts more often.',
    'Um die Regel zu speichern, löschen Sie diese Bedingung. Ohne sie handelt die Regel öfter.',
  ],
  /** Followed by a time. */
  after: ['after', 'nach'],
  ScenarioIsActive: ['Active', 'Aktiv'],
  PredefinedScenariosMissingDevicesHeader: [
    'You do not have all the devices for this yet',
    'Dafür fehlen Ihnen noch Geräte',
  ],
  CustomScenario_ScenarioName: ['Name', 'Name'],
  CustomScenario_ScenarioDescription: ['Description', 'Beschreibung'],
  CustomScenario_ScenarioCategory: ['Category', 'Kategorie'],
  CustomScenario_ScenarioCategory_Note: [
    'Choose where on the home screen the rule belongs.',
    'Wählen Sie, wohin auf der Startseite die Regel gehört.',
  ],
  CustomScenario_Save: ['Save', 'Speichern'],
  ScenarioIsBeingPrepared: ['{scenarioName} is being prepared …', '{scenarioName} wird vorbereitet …'],
  DeleteScenarioButtonTag: ['Delete', 'Löschen'],
  DoNotDeleteScenarioTag: ['Cancel', 'Abbrechen'],
  DeleteCustomScenarioConfirmationTag: ['Delete this rule?', 'Regel löschen?'],
  DeleteScenarioConfirmationTag: ['Delete “{scenarioType}”?', '„{scenarioType}“ löschen?'],
  DeleteScenarioBodyTag: [
    'It stops at once, and cannot be brought back.',
    'Die Regel wirkt dann nicht mehr und lässt sich nicht zurückholen.',
  ],
  RuleChangedMeanwhileTitle: ['Replace the changed rule?', 'Geänderte Regel ersetzen?'],
  RuleChangedMeanwhileBody: [
    'Somebody has changed this rule since you opened it. If you save, only your version remains.',
    'Jemand hat diese Regel geändert, seit Sie sie geöffnet haben. Wenn Sie speichern, bleibt nur Ihre Fassung.',
  ],
  RuleChangedMeanwhileReplace: ['Replace', 'Ersetzen'],
  RuleDeletedMeanwhileTitle: ['Save the rule all the same?', 'Regel trotzdem speichern?'],
  RuleDeletedMeanwhileBody: [
    'Somebody has deleted it since you opened it.',
    'Jemand hat sie gelöscht, seit Sie sie geöffnet haben.',
  ],
  TurnIntoCustomScenarioTag: ['Make it my own rule', 'Zur eigenen Regel machen'],
  PredefinedScenario_TurnIntoCustomTitle: ['Make it your own rule?', 'Zur eigenen Regel machen?'],
  PredefinedScenario_ModalText: [
    'You can then change every part of it. There is no way back to the template.',
    'Danach können Sie alles daran ändern. Einen Weg zurück zur Vorlage gibt es nicht.',
  ],
  PredefinedScenario_TurnIntoCustomButton: ['Make it my own', 'Zur eigenen machen'],
  PredefinedScenario_DoNotTurnIntoCustom: ['Keep the template', 'Vorlage behalten'],

  UnknownOperator: ['Something this app does not know', 'Etwas, das diese App nicht kennt'],

  // The outcome of a save
  CustomScenario_ScenarioWasSaved: ['Your rule is saved', 'Ihre Regel ist gespeichert'],
  CustomScenario_CategoryCheckTag: ['It works from now on.', 'Sie gilt ab sofort.'],
  RuleIsSwitchedOff: ['It is still switched off.', 'Sie ist noch ausgeschaltet.'],
  CustomScenario_AddSenarioToHome: [
    'Would you like to have it on the home screen, too?',
    'Möchten Sie sie auch auf der Startseite haben?',
  ],
  CustomScenario_AddToHomeScreen: ['Show on home screen', 'Auf Startseite zeigen'],
  CustomScenario_NoThanks: ['Not now', 'Jetzt nicht'],
  CustomScenario_ScenarioWasNotSaved: ['Your rule was not saved', 'Ihre Regel wurde nicht gespeichert'],
  CustomScenario_ScenarioWasNotSavedText: [
    'The central unit has not accepted it.',
    'Die Zentrale hat sie nicht angenommen.',
  ],
  RuleNotOnHomeScreen: [
    'It is not on the home screen yet. Please try again.',
    'Sie ist noch nicht auf der Startseite. Bitte versuchen Sie es noch einmal.',
  ],
  RuleIsUnanswered: [
    'The central unit has not answered. Please try again.',
    'Die Zentrale hat nicht geantwortet. Bitte versuchen Sie es noch einmal.',
  ],
  RuleIsIncomplete: ['Something is missing in it.', 'Darin fehlt etwas.'],
  DuplicateScenarioTag: [
    'Another rule already uses the same sensors in the same way. Change that one, or choose other sensors for this one.',
    'Eine andere Regel verwendet dieselben Sensoren schon auf dieselbe Weise. Ändern Sie die andere, oder wählen Sie hier andere Sensoren.',
  ],
  CustomScenario_Discard: ['Discard', 'Verwerfen'],
  CustomScenario_ScenarioWasNotSavedDueToTimeout: ['No answer yet', 'Noch keine Antwort'],
  CustomScenario_ScenarioWasNotSavedDueToTimeoutText: [
    'The central unit has not confirmed your rule. Look in a few minutes whether it is among your rules.',
    'Die Zentrale hat Ihre Regel nicht bestätigt. Sehen Sie in einigen Minuten nach, ob sie bei Ihren Regeln steht.',
  ],
  ContinueTag: ['Continue', 'Weiter'],

  CalendarMondayTag: ['Monday', 'Montag'],
  CalendarTuesdayTag: ['Tuesday', 'Dienstag'],
  CalendarWednesdayTag: ['Wednesday', 'Mittwoch'],
  CalendarThursdayTag: ['Thursday', 'Donnerstag'],
  CalendarFridayTag: ['Friday', 'Freitag'],
  CalendarSaturdayTag: ['Saturday', 'Samstag'],
  CalendarSundayTag: ['Sunday', 'Sonntag'],
} satisfies Texts;
