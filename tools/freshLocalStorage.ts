// A plain map for each test file: Node has no local storage worth the name, and in the browser files that run
// side by side would share one.
const items = new Map<string, string>();
const storage = {
  getItem: (key: string) => items.get(key) ?? null,
  setItem: (key: string, value: string) => void items.set(key, String(value)),
  removeItem: (key: string) => void items.delete(key),
  clear: () => items.clear(),
  key: (index: number) => [...items.keys()][index] ?? null,
  get length() {
    return items.size;
  },
};
Object.defineProperty(globalThis, 'localStorage', { value: storage, configurable: true });
