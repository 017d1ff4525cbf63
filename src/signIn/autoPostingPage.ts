import { toBase64 } from '../text/base64Text.ts';
import { escapeMarkup } from '../text/escapeMarkup.ts';

/** A page that posts the fields as soon as it opens, so that the account service can answer with its own pages. */
export function autoPostingPage(address: string, fields: Record<string, string>): string {
  const inputs = Object.entries(fields).map(
    ([name, value]) => `<input type="hidden" name="${escapeMarkup(name)}" value="${escapeMarkup(value)}">`,
  );
  const page = `<!doctype html><html><head><meta charset="utf-8"><meta name="color-scheme" content="light dark"></head><body>
<form id="loginForm" method="post" action="${escapeMarkup(address)}">${inputs.join('')}</form>
<script>document.getElementById("loginForm").submit()</script></body></html>`;
  return `data:text/html;base64,${toBase64(page)}`;
}
