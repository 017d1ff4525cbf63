import { toBase64 } from './base64Text.ts';

const entities: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};
const escapeAttribute = (text: string): string =>
  text.replace(/[&<>"']/g, (character) => entities[character]!);

/** A page that posts the fields as soon as it opens, so that the account service can answer with its own pages. */
export function autoPostingPage(address: string, fields: Record<string, string>): string {
  const inputs = Object.entries(fields).map(
    ([name, value]) =>
      `<input type="hidden" name="${escapeAttribute(name)}" value="${escapeAttribute(value)}">`,
  );
  const page = `<!doctype html><html><head><meta charset="utf-8"></head><body>
<form id="loginForm" method="post" action="${escapeAttribute(address)}">${inputs.join('')}</form>
<script>document.getElementById("loginForm").submit()</script></body></html>`;
  return `data:text/html;base64,${toBase64(page)}`;
}
