declare global {
  /** Set by "index.html" when a file of the start is missing. */
  // oxlint-disable-next-line no-var
  var isBeginningAnew: boolean | undefined;
}

// Without "/settings.js" the app would talk to the wrong servers. Nothing after this module runs.
if (globalThis.isBeginningAnew) throw new Error('A file of the start is missing. The page begins anew.');

export {};
