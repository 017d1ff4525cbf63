// What the app hands to every plug-in by name. Filled before the first script runs.

export const components: Record<string, any> = {};
export const stores: Record<string, any> = {};
export const capabilities: Record<string, any> = {};

/** A later registration under a name replaces the earlier one. */
export const provideComponent = (name: string, component: unknown): void =>
  void (components[name] = component);
export const provideStore = (name: string, store: unknown): void => void (stores[name] = store);
export const provideCapability = (name: string, capability: unknown): void =>
  void (capabilities[name] = capability);
