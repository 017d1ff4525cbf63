import { decryptJson, encryptJson } from './jsonCipher.ts';
import { findSigned } from './jsonSignature.ts';

/** What takes long, and can be done beside the app. */
export const tasks = { decryptJson, encryptJson, findSigned };
