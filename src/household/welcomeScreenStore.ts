import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { log } from '../log/log.ts';
import type { HomeSetupAnswers } from '../records/records.ts';
import { createUpdateDto } from './homeSetupDto.ts';
import { homeSetupModel } from './homeSetupModel.ts';

export interface WelcomeScreenState extends HomeSetupAnswers {
  /** A save is under way. */
  pending: boolean;
  /** The last save was refused, or never confirmed. */
  hasFailed: boolean;
  /** The serial number of a unit whose first questions were walked through: they don't come again. */
  finishedUnit?: string;
}

const notSaved = 'HomeSetupNotSaved';

export const noAnswers = (): HomeSetupAnswers => ({
  geoLocation: undefined,
  postCode: undefined,
  country: undefined,
  householdType: undefined,
  numberOfPersons: undefined,
  numberOfFloors: undefined,
  livingArea: undefined,
});

/** What the user answers about the home, until it is saved. */
export class WelcomeScreenStore extends Store<WelcomeScreenState> {
  constructor() {
    super(() => ({ ...noAnswers(), pending: false, hasFailed: false, finishedUnit: undefined }), actions);
  }

  onUpdateWelcomeScreenData(answers: HomeSetupAnswers): void {
    this.setState(answers);
  }

  onSaveWelcomeScreenData(): void {
    void this.#save();
  }

  onFinishInstallation(): void {
    this.setState({ finishedUnit: Credentials.serialNumber });
    if (!this.state.pending) actions.saveWelcomeScreenData();
  }

  async #save(): Promise<void> {
    const isCurrent = this.untilReset();
    this.setState({ pending: true });
    let isSaved = false;
    try {
      isSaved = await homeSetupModel.update(createUpdateDto(this.state));
    } catch (error) {
      log.error('The home set-up cannot be saved', error);
    }
    if (!isCurrent()) return;
    const { hasFailed } = this.state;
    this.setState({ pending: false, hasFailed: !isSaved });
    if (!isSaved) actions.newTakeOver(notSaved);
    // The last of the first screens saves by itself, again after a lost network.
    else if (hasFailed) actions.deleteTakeOver(notSaved);
  }
}
