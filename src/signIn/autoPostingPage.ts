import { escape } from 'es-toolkit';
import { toBase64 } from './base64Text.ts';

/** A page that posts the fields as soon as it opens, so that the account service can answer with its own pages. */
export function autoPostingPage(address: string, fields: Record<string, string>): string {
  const inputs = Object.entries(fields).map(
    ([name, value]) => `<input type="hidden" name="${escape(name)}" value="${escape(value)}">`,
  );
  const page = `<!doctype html><html><head><meta charset="utf-8"><meta name="color-scheme" content="light dark"></head><body>
<form id="loginForm" method="post" action="${escape(address)}">${inputs.join('')}</form>
<script>document.getElementById("loginForm").submit()</script></body></html>`;
  return `data:text/html;base64,${toBase64(page)}`;
}
