type Listener = (data?: any) => void;

const listeners = new Map<string, readonly Listener[]>();

/** By which plug-ins talk to each other. The app itself says nothing here. */
export const pluginEvents = {
  addListener(name: string, listener: Listener): void {
    if (!name || typeof listener !== 'function') return;
    listeners.set(name, [...(listeners.get(name) ?? []), listener]);
  },
  /** Only the first of several equal ones. */
  removeListener(name: string, listener: Listener): void {
    const list = listeners.get(name) ?? [];
    const position = list.indexOf(listener);
    if (position >= 0) listeners.set(name, list.toSpliced(position, 1));
  },
  removeListeners(name: string): void {
    listeners.delete(name);
  },
  clearListeners(): void {
    listeners.clear();
  },
  emit(name: string, data?: unknown): void {
    for (const listener of listeners.get(name) ?? []) listener(data);
  },
};
