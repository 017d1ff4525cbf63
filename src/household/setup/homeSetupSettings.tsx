/*
 * Makes a settings page of each question about the home. The question puts its answer into the
 * welcomeScreen store, the button saves that store, and with no route given the button leads one
 * step back once the save has succeeded. After a failure the page stays, with the answer still in
 * place.
 */
import type { ComponentType } from 'react';
import type { TextTag } from '../../config/laterTexts.ts';
import { actions } from '../../data/stores/actionSets.ts';
import type { HomeSetupAnswers } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { HomeLocationMap } from './homeLocationMap.tsx';
import { HomeSetupFloors, HomeSetupHouse, HomeSetupPeople, HomeSetupSize } from './homeSetupSteps.tsx';
import { StepPage } from './stepPage.tsx';

/** A question that is answered anew. The step back forgets what was answered here. */
const settingsOf = (title: TextTag, Body: ComponentType, forgotten: HomeSetupAnswers) => () => (
  <StepPage
    header={{
      title: coreLocalise(title),
      backButton: true,
      // Runs before the step back. Undefined marks a field as untouched, whereas 0 or '' would
      // count as an answer.
      onBack: () => actions.updateWelcomeScreenData(forgotten),
    }}
    button={{ text: coreLocalise('SaveButtonTag'), clickHandler: () => actions.saveWelcomeScreenData() }}
  >
    <Body />
  </StepPage>
);

/**
 * A place is made of three fields, which have to be forgotten together.
 */
export const LocationMapSettings = settingsOf('WelcomeScreenMapTitle', HomeLocationMap, {
  geoLocation: undefined,
  postCode: undefined,
  country: undefined,
});
export const HomeSetupHouseSettings = settingsOf('WelcomeScreenHomeSetupHouseTitle', HomeSetupHouse, {
  householdType: undefined,
});
export const HomeSetupPeopleSettings = settingsOf('WelcomeScreenHomeSetupPeopleTitle', HomeSetupPeople, {
  numberOfPersons: undefined,
});
export const HomeSetupFloorsSettings = settingsOf('WelcomeScreenHomeSetupFloorsTitle', HomeSetupFloors, {
  numberOfFloors: undefined,
});
export const HomeSetupSizeSettings = settingsOf('WelcomeScreenHomeSetupSizeTitle', HomeSetupSize, {
  livingArea: undefined,
});
