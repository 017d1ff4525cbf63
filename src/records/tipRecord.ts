import type { Tag } from './names.ts';
import type { InstalledPlugin } from './pluginRecord.ts';

/** A plug-in of the type "tips", shown on the home screen until it is read. */
export interface TipRecord extends InstalledPlugin {
  /** "{icon='@generalStatic.System.Add'}" in a description becomes that icon. */
  Slides?: { Title: Tag; Description: Tag }[];
}
