/** The last step before the app counts as ready. This build has nothing to do here. */
export function platformSetup(): void {}
