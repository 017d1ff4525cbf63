// Node has no local storage worth the name: a plain map stands in, fresh for each test file.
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
