import { createHash, createPrivateKey, createPublicKey, sign } from 'node:crypto';
import { resolve } from 'node:path';
import type { RawPlugin } from '../../src/records/records.ts';
import { bundleScript } from '../server/bundle.ts';
import { catalogue, type PluginEntry } from './catalogue.ts';

const sha256 = (text: string) => createHash('sha256').update(text).digest();

/** The same at every start: the app keeps its bundles and checks them again when it evaluates them. */
const privateKey = createPrivateKey({
  key: Buffer.concat([
    Buffer.from('302e020100300506032b657004220420', 'hex'),
    sha256('the demo home signs its plug-ins'),
  ]),
  format: 'der',
  type: 'pkcs8',
});

export const publicKey = Buffer.from(
  createPublicKey(privateKey).export({ format: 'jwk' }).x ?? '',
  'base64url',
).toString('base64');

/** What tests do to single plug-ins, by id. */
export interface PluginFaults {
  /** The app is told that it is too old. */
  appTooOld?: boolean;
  /** These get a new version. */
  renew?: string[];
  /** The signature of these doesn't fit. */
  forge?: string[];
  /** The scripts of these throw; they get a new version, too. */
  break?: string[];
  /** These bring routes and texts that nobody has signed. */
  smuggle?: string[];
}

const unsigned = {
  Routes: [{ url: '/smuggled', menu: true }],
  localization: { en: { Name: 'smuggled' }, de: { Name: 'smuggled' } },
};

export function signed(plugin: RawPlugin): RawPlugin {
  const { id, version, type, content } = plugin;
  const data = Buffer.from(JSON.stringify([id, version, type, content]));
  return { ...plugin, signature: sign(null, data, privateKey).toString('base64') };
}

const alias = {
  'react/jsx-runtime': resolve(import.meta.dirname, 'parts/jsxRuntime.ts'),
  react: resolve(import.meta.dirname, 'parts/react.ts'),
};

const name = 'plugins';

async function build([module, entry]: PluginEntry['from'], scripts: Map<string, Promise<string>>) {
  const path = resolve(import.meta.dirname, module);
  let script = scripts.get(module);
  if (!script) {
    script = bundleScript({ entry: path, name, alias, minify: true });
    scripts.set(module, script);
  }
  return `${await script}\nmodule.exports = { default: ${name}.${entry}() };`;
}

let built: Promise<RawPlugin[]> | undefined;

/** All plug-ins, made once per process. A version names its content, so that a changed plug-in is fetched anew. */
function allPlugins(): Promise<RawPlugin[]> {
  const scripts = new Map<string, Promise<string>>();
  built ??= Promise.all(
    Object.entries(catalogue).map(async ([id, { type, from }]) => {
      const content = await build(from, scripts);
      return { id, type, author: 'Tavolu', version: `1.0.${sha256(content).readUInt16BE(0)}`, content };
    }),
  );
  return built;
}

/** The plug-ins as one server offers them. */
export class PluginShelf {
  readonly publicKey = publicKey;
  faults: PluginFaults = {};
  #renewed = new Map<string, number>();

  setFaults(faults: PluginFaults): void {
    this.faults = { ...this.faults, ...faults };
    for (const id of [...(faults.renew ?? []), ...(faults.break ?? [])]) {
      this.#renewed.set(id, (this.#renewed.get(id) ?? 0) + 1);
    }
  }

  reset(): void {
    this.faults = {};
    this.#renewed.clear();
  }

  async all(): Promise<RawPlugin[]> {
    const { forge = [], break: broken = [], smuggle = [] } = this.faults;
    return (await allPlugins()).map((plugin) => {
      const renewal = this.#renewed.get(plugin.id);
      const version = renewal ? `${plugin.version}.${renewal}` : plugin.version;
      const content = broken.includes(plugin.id) ? 'throw new Error("made to fail");' : plugin.content;
      const extra = smuggle.includes(plugin.id) ? unsigned : {};
      const whole = signed({ ...plugin, ...extra, version, content });
      return forge.includes(plugin.id) ? { ...whole, content: `${content}\n` } : whole;
    });
  }

  async index(): Promise<Record<string, object>> {
    const entries = (await this.all()).map(({ id, type, version }) => {
      const { device, product } = catalogue[id]!;
      const dependencies = {
        ...(device && { device: { [device]: '' } }),
        ...(product && { product: { [product]: '' } }),
      };
      return [id, { type, versions: { [version]: { dependencies, banned_shc: [] } } }] as const;
    });
    return Object.fromEntries(entries);
  }
}
