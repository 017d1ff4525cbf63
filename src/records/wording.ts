/** Language code → tag → text. */
export type Wording = Record<string, Record<string, string>>;
