/** A text in every language the app speaks: [English, German]. A tag without both does not compile. */
export type Texts = Record<string, readonly [en: string, de: string]>;
