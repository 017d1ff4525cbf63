/** Bytes, as the unit has received them. */
const utf8 = (text: string) => [...new TextEncoder().encode(text)];

interface WifiNetwork {
  name: number[];
  /** Empty: open to everybody. */
  security: string;
  /** In percent. */
  signal: number;
}

/** What the units see around them. Anybody may give a network any name. */
export const wifiNetworks: WifiNetwork[] = [
  { name: utf8('Lind'), security: 'wpa2', signal: 92 },
  { name: utf8('Lind Garden\0\0\0\0\0'), security: 'wpa2', signal: 61 },
  { name: utf8('<b>Café</b> $&'), security: 'wpa', signal: 38 },
  { name: utf8('Free Wi-Fi'), security: '', signal: 30 },
  { name: [0x4d, 0xfc, 0x6c, 0x6c, 0x65, 0x72], security: 'wpa2', signal: 22 },
  { name: utf8('Nachbars kleines Netz im dritten Stock'), security: 'wep', signal: 9 },
];

/** As everywhere in this house, any password is right but one. */
export const isWifiPassword = (password: string | undefined) => password !== 'wrong';
