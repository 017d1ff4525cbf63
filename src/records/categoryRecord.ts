import type { ComponentType } from 'react';
import type { IconName, Tag } from './names.ts';
import type { InstalledPlugin } from './pluginRecord.ts';

/** A plug-in of the type "category": one of the home screen. */
export interface CategoryRecord extends InstalledPlugin {
  /**
   * Also the tag of its name; with `DeviceTitle` behind it that of the list from which the user chooses one of its devices.
   * These belong to it by the `Categories` of their use.
   */
  CategoryId: string;
  Icon?: IconName;
  /** Until something belongs to it, or the user wants it. */
  Hidden?: boolean;
  /** Takes it off the home screen, whatever the user wants. */
  ShouldBeHidden?: () => boolean;

  /** What the user can let the line below its name say. The tag of such an option is the category's id, its key and "Title". */
  StatusOptions?: { Default?: string; Options?: Record<string, StatusOption> };
  /** In place of that line, which it gets as its child. */
  CustomSummary?: ComponentType<any>;

  DevicesTitle?: Tag;
  /** Above what stands apart: devices behind the room climate, cameras, the report of a meter. */
  DevicesTitle2?: Tag;
  IsCameraModule?: boolean;
  IsEnergyModule?: boolean;
  /** In place of the devices. */
  CustomDisplay?: ComponentType<any>;
  EmptyState?: {
    /** In the line below the name. */
    Title?: Tag;
    Description?: Tag;
    AllDevicesHiddenDescription?: Tag;
    ScenariosDescription?: Tag;
    AllScenariosHiddenDescription?: Tag;
  };
}

/** One thing that the line of a category can say. Which members count depends on the type. */
export interface StatusOption {
  type?:
    | 'ActiveDevices'
    | 'Warnings'
    | 'LastActivity'
    | 'Aggregate'
    | 'DeviceStatus'
    /** One that the user chooses. */
    | 'Device'
    | 'MyStatesSummary';
  /** Looks at all devices of the home in place of the category's. */
  service?: boolean;
  /** Device types. */
  include?: string[];
  exclude?: string[];

  /** Of "Warnings": the first that holds is told. */
  warningList?: ('FrostWarning' | 'MoldWarning' | 'CO2Warning' | 'NoiseWarning')[];
  /** Of "DeviceStatus": the device type. */
  device?: string;
  /** Of "DeviceStatus" and "Aggregate": a text of the app's. */
  tag?: string;
  /** Of "Aggregate": the capability types whose states are added, and those whose are taken away. */
  capabilities?: { positive?: string[]; negative?: string[] };
  states?: string[];
}

/** A category in its place. */
export interface SortedCategory {
  id: string;
  category: CategoryRecord;
  visible: boolean;
}
