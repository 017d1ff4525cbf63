/** What the app asked of the phone, in order, for tests to read. */
export const notes = {
  /** Addresses opened, in the app ("_blank") or outside ("_system"). */
  opened: [] as { address: string; target: string }[],
  files: [] as { path: string; type: string; size: number }[],
  pictures: [] as string[],
  /** Notifications that the app has dealt with. */
  finishedPushes: 0,
  settings: [] as string[],
  /** What was written over Bluetooth: the middle of the characteristic's UUID, and the value as text. */
  bluetooth: [] as { address: string; characteristic: string; value: string }[],
  /** What was sent to devices that are to join the Wi-Fi, without the password. */
  espTouch: [] as string[][],
  splashHidden: false,
};
