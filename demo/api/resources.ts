/*
 * Serves the plug-in index, its hash and chosen bundles to signed-in users, and the plug-ins'
 * files to anyone. The index and the bundles pass through checked, which can replace them with an
 * error for an app that is too old; the hash and the files do not.
 */
import { createHash } from 'node:crypto';
import { resolve } from 'node:path';
import type { UserRequest, World } from '../home/world.ts';
import { drawFile } from '../plugins/drawnFiles.ts';
import { Answer, Refusal, type Request } from '../server/answers.ts';
import { fileAnswer } from '../server/appPages.ts';
import type { Handler } from '../server/routes.ts';

const files = resolve(import.meta.dirname, '../plugins/files');

/** Plug-ins with a token, their pictures and pages without. */
export function resources({ plugins }: World): {
  signed: Record<string, Handler<UserRequest>>;
  files: Record<string, Handler<Request>>;
} {
  async function checked<T>(answer: Promise<T>): Promise<T | Answer> {
    if (!plugins.faults.appTooOld) return answer;
    return new Answer(
      JSON.stringify({ code: 101, description: 'The app is too old' }),
      'application/json',
      400,
    );
  }

  async function bundles({ query }: Request) {
    const wanted = query.getAll('id');
    // Tested before the plug-ins are fetched; 11 ids pass and 12 are refused.
    if (wanted.length > 11) throw new Refusal('requestContentInvalid', 'At most 11 plug-ins at a time');
    const all = await plugins.all();
    return wanted.map((key) => {
      const plugin = all.find(({ id, version }) => `${id}@${version}` === key);
      if (!plugin) throw new Refusal('entityNotFound', `There is no plug-in ${key}`);
      return plugin;
    });
  }

  async function file({ params: { file: name } }: Request): Promise<Answer> {
    // A drawn file comes before one from the folder of the same name.
    return drawFile(name) ?? (await fileAnswer(files, name)) ?? new Answer('Not found', 'text/plain', 404);
  }

  return {
    signed: {
      'GET hash': async () => {
        const index = JSON.stringify(await plugins.index());
        return { hash: createHash('sha256').update(index).digest('hex') };
      },
      'GET /': () => checked(plugins.index()),
      'GET @bundle/custom': (request) => checked(bundles(request)),
    },
    files: {
      'GET :plugin/:version/:tenant/:file': file,
      'GET videos/:tenant/:file': file,
    },
  };
}
