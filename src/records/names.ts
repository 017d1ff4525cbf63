/** How records name what stands elsewhere. */

/** A text of the wording that comes with the record. */
export type Tag = string;
/** A file that lies beside the plug-in's script, such as "lamp.svg". */
export type FileName = string;
/** An icon of `public/images/sprite.symbol.svg`, such as "GR_Icons_Device_lamp". */
export type IconName = string;
