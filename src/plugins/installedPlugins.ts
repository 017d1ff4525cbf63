const collections: (() => void)[] = [];

/** For modules that collect something from the plug-ins once and keep it. They may come later than the first ones. */
export function onPluginsInstalled(forget: () => void): void {
  collections.push(forget);
}

export function tellPluginsInstalled(): void {
  for (const forget of collections) forget();
}
