export interface PhoneIdentity {
  id: string;
  model: string;
  serial: string;
  version: string;
}

let currentPhone: PhoneIdentity | undefined;

/** Keeps the very record: the bridge fills it in once the phone is ready. */
export function setCurrentPhone(phone: PhoneIdentity): PhoneIdentity {
  currentPhone = phone;
  return phone;
}

export const getCurrentPhone = (): PhoneIdentity | undefined => currentPhone;
