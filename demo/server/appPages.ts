import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import type { IncomingMessage, Server, ServerResponse } from 'node:http';
import { extname, join, normalize, resolve } from 'node:path';
import type { ViteDevServer } from 'vite';
import { Answer, send } from './answers.ts';
import { addressOf } from './incomingRequest.ts';

export interface AppPages {
  serve(request: IncomingMessage, response: ServerResponse): void;
  close(): Promise<void>;
}

const root = resolve(import.meta.dirname, '../..');

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
  '.mp4': 'video/mp4',
};

export async function fileAnswer(
  folder: string,
  path: string,
  headers?: Record<string, string>,
): Promise<Answer | undefined> {
  try {
    const file = join(folder, normalize(`/${decodeURIComponent(path)}`));
    return new Answer(await readFile(file), types[extname(file)] ?? 'application/octet-stream', 200, headers);
  } catch {
    return undefined;
  }
}

/** The build names an asset anew whenever it changes. Pictures keep their names. */
const kept: Record<string, string> = { assets: 'max-age=31536000, immutable', images: 'max-age=600' };

/** The app from its build, for tests. */
function servePages(): AppPages {
  const folder = join(root, 'dist');
  if (!existsSync(join(folder, 'index.html'))) {
    throw new Error('The app is not built yet: run "npm run build" first.');
  }
  return {
    serve(request, response) {
      const path = addressOf(request).pathname;
      const caching = kept[path.split('/')[1]!];
      const headers = caching ? { 'Cache-Control': caching } : undefined;
      void fileAnswer(folder, path === '/' ? '/index.html' : path, headers).then((answer) =>
        send(response, answer ?? new Answer('Not found', 'text/plain', 404)),
      );
    },
    close: async () => {},
  };
}

const isLoopback = (host: string): boolean => /^(localhost|127\..*|::1)$/.test(host);

/**
 * The app from its sources, changing with them. Vite keeps its own socket on the same port. It starts with the
 * first page that somebody asks for: tests of the back end alone never need it.
 */
function serveSources(server: Server, host: string): AppPages {
  let vite: Promise<ViteDevServer> | undefined;
  const start = async () => {
    const { createServer } = await import('vite');
    return createServer({
      root,
      server: {
        middlewareMode: true,
        hmr: { server },
        // Phones may know this computer by any name. Where none are let in, a strange name is that of a web site that
        // wants to read the sources.
        allowedHosts: isLoopback(host) ? [] : true,
      },
      // A missing picture is missing: answered with the app's own page, its frame would hold the app.
      appType: 'mpa',
      clearScreen: false,
      logLevel: 'warn',
    });
  };
  return {
    serve(request, response) {
      vite ??= start();
      vite.then(
        ({ middlewares }) => middlewares(request, response),
        (error: Error) => send(response, new Answer(error.message, 'text/plain', 500)),
      );
    },
    close: async () => (await vite)?.close(),
  };
}

export const serveApp = (server: Server, built: boolean, host: string): AppPages =>
  built ? servePages() : serveSources(server, host);
