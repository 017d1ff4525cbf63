import { fetchHomePresence, homeConfigModel } from './homeConfigModel.ts';
import { homeMemberModel } from './homeMemberModel.ts';
import { homeSetupModel } from './homeSetupModel.ts';
import { homeStateModel } from './homeStateModel.ts';

/** The household, for plug-ins and the app alike. */
export const homeCapability = {
  members: homeMemberModel,
  setup: homeSetupModel,
  state: homeStateModel,
  config: homeConfigModel,
  fetchData: fetchHomePresence,
};
