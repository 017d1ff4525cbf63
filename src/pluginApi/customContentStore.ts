import { onDeInitialize } from '../data/stores/cleanUps.ts';

let content: unknown = {};

/** What the pages of a plug-in hand on to each other, such as what the user has typed. */
export const customContentStore = {
  getCustomContentData: (): any => content,
  setCustomContentData: (value: unknown): void => void (content = value),
};

onDeInitialize(() => customContentStore.setCustomContentData({}));
