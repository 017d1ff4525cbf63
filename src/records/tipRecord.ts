import type { Tag } from './names.ts';
import type { InstalledPlugin } from './pluginRecord.ts';

/** A plug-in of the type "tips", shown on the home screen until it is read. */
export interface TipRecord extends InstalledPlugin {
  Slides?: TipSlide[];
}

export interface TipSlide {
  Title: Tag;
  /** "{icon='@generalStatic.System.Add'}" in it becomes that icon. */
  Description: Tag;
}
