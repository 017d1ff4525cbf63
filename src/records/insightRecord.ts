import type { FileName, Tag } from './names.ts';
import type { InstalledPlugin } from './pluginRecord.ts';

/** A plug-in of the type "insight": the words for what the back end finds out about the home. */
export interface InsightRecord extends InstalledPlugin {
  /** As the back end calls it. */
  InsightId: string;
  /** "{IndicationName}" becomes the `Name` of the parameter. */
  Title?: Tag;
  /** The back end tells by a number which one holds; without a number it is the first. */
  SelectOnParameter?: InsightParameter[];
  Info?: {
    Explanation?: Tag;
    /** The same, if there is none beside `Info`. */
    SelectOnParameter?: InsightParameter[];
    /** Headings, each with its text. Values of the result stand in braces, such as "{YearlyCost}". */
    Properties?: { DisplayName: Tag; PropertyName: Tag }[];
  };
}

/** The words for one kind of result. */
export interface InsightParameter {
  /** Begins with "Indication" where the result chooses by a number. */
  Name?: Tag;
  /** That number. */
  Value?: string;
  /** The text of the card. */
  Description?: Tag;
  /** Or an address. */
  Image?: FileName;
}
