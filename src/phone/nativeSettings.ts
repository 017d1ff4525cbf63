import { phone, type PhoneSettingsPage } from './phone.ts';

/** Opens one of the phone's own settings pages. */
export async function openSettings(page: PhoneSettingsPage): Promise<void> {
  const settings = phone().nativeSettings;
  if (!settings) throw new Error('Open native settings is not active');
  try {
    await settings.open(page);
  } catch (cause) {
    throw new Error('Failed to open settings', { cause });
  }
}
