/** A text in every language the app speaks: [English, German]. A tag without both does not compile. */
export type Texts = Record<string, readonly [en: string, de: string]>;

/** The tags of several tables. */
export type TagOf<Tables extends readonly Texts[]> = { [Index in keyof Tables]: keyof Tables[Index] }[number];
