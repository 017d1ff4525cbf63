import { entityCache } from '../data/storage/entityCache.ts';
import { inTime } from '../data/storage/inTime.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { log } from '../log/log.ts';
import { getMessages, hasAlarmWithoutTexts } from '../messages/messageProcessing.ts';
import { createDevicePluginDictionary } from '../plugins/devicePluginDictionary.ts';
import type { LoadGate } from './loadGate.ts';
import { installStoredPlugins } from './pluginBundles.ts';
import { recallUnit } from './startupChecks.ts';

/** New plug-ins may bring the texts of some messages. These don't wait for them for long. */
export async function loadMessages(plugins: Promise<boolean>, gate: LoadGate): Promise<void> {
  // Read before the home was there, it may be a mere notice, and fills the screen.
  if (hasAlarmWithoutTexts()) await gate.run('getMessages', getMessages);
  const areHere = await inTime(plugins, 'plug-ins').then(
    () => true,
    () => false,
  );
  await gate.run('getMessages', getMessages);
  if (!areHere && (await plugins.catch(() => false))) await gate.run('getMessages', getMessages);
}

/** Without a home. The plug-ins on the phone have the texts. */
export async function loadMessagesAlone(): Promise<void> {
  const isSameUser = Credentials.untilSignOut();
  try {
    await entityCache.opened();
    // The unit may not have answered yet, and scripts that ran for an unknown one would all run once more.
    recallUnit();
    await installStoredPlugins();
    createDevicePluginDictionary();
  } catch (error) {
    log.warn('The texts of the messages are missing', error);
  }
  if (isSameUser()) await getMessages();
}
