import { escape } from 'es-toolkit';

/** For foreign text, such as a device's name, that is filled into wording shown as markup. */
export function escapeMarkup(value: unknown): string {
  return escape(String(value ?? ''));
}
