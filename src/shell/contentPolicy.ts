import { staticConfig } from '../config/staticConfig.ts';

const { resourcesServerIp } = staticConfig.paths;
const originOf = (address: string): string => new URL(address, location.href).origin;

/** Plug-ins show pictures of their makers, and of cameras in the local network, which answer at any address. */
const anyPicture = ["'self'", 'data:', 'blob:', 'http:', 'https:'];

/** What the page may load and run. It names the servers of "/settings.js", so only the app can write it. */
const policy: Record<string, string[]> = {
  'default-src': ["'self'"],
  // Plug-ins are evaluated from text once their signature is checked. Nothing that stands in markup runs.
  'script-src': ["'self'", "'unsafe-eval'"],
  // Texts of plug-ins may bring styles in attributes, and the development server adds whole style sheets.
  'style-src': ["'self'", "'unsafe-inline'"],
  'img-src': anyPicture,
  'media-src': anyPicture,
  // Through "brivola:" a web view may talk to the phone.
  'frame-src': ["'self'", 'brivola:', originOf(resourcesServerIp)],
  'connect-src': [
    "'self'",
    'brivola:',
    // A central unit in the local network answers at any address, and so do the devices that plug-ins speak to.
    'http:',
    'https:',
    'ws:',
    'wss:',
    // Pictures on their way to the phone's files.
    'data:',
  ],
  'object-src': ["'none'"],
  'base-uri': ["'none'"],
  'form-action': ["'self'"],
};

const meta = document.createElement('meta');
meta.httpEquiv = 'Content-Security-Policy';
meta.content = Object.entries(policy)
  .map(([directive, sources]) => [directive, ...new Set(sources)].join(' '))
  .join('; ');
document.head.append(meta);
