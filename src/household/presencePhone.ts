/*
 * Pairs the phone in use with a member, or undoes it, and tells from the cached device config how
 * things stand. The id is taken once from the member, while the config is read from the cache on
 * each access. Both pair and unpair check the member, wait for the back end and then start setting
 * the member active or inactive without waiting for that.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { insist } from '../data/domain/askAgain.ts';
import { toShcTime } from '../data/domain/shcTimeHelpers.ts';
import type { Dayjs } from '../data/domain/time.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { pairDevice, setMemberActive, unpairDevice } from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { log } from '../log/log.ts';
import { getCurrentPhone } from '../phone/currentPhone.ts';

async function activateMember(memberId: string, active: boolean): Promise<void> {
  if (Credentials.permissionHex !== staticConfig.generalStatic.fullOwner) return;
  // Errors end here in the log, so callers can drop the promise without an unhandled rejection,
  // and a pairing stands even if this step fails.
  try {
    await insist(() => setMemberActive(memberId, active));
  } catch (error) {
    log.error('set Member Active error', error);
  }
}

interface PhoneOwner {
  id: string;
  /** The member is the signed-in user. */
  current: boolean;
  presenceDeviceId?: string;
}

/** The phone that tells where a member is. */
export class PresencePhone {
  readonly id: string | undefined;
  readonly #member: PhoneOwner;

  constructor(member: PhoneOwner) {
    this.id = member.presenceDeviceId;
    this.#member = member;
  }

  /** Unpaired, its texts are empty. */
  get #config(): Record<string, any> {
    return entityCache.devices.get(this.id ?? '')?.config ?? {};
  }

  /** Of the phone that the app runs on. */
  get phoneId(): string | undefined {
    return getCurrentPhone()?.id || undefined;
  }

  get info(): { model?: string; pairedSince?: Dayjs } {
    const { deviceInfo, pairedSince } = this.#config;
    return { model: deviceInfo, pairedSince: pairedSince ? toShcTime(pairedSince) : undefined };
  }

  get paired(): boolean {
    const { deviceId, clientId } = this.#config;
    return Boolean(deviceId && clientId);
  }

  get pairable(): boolean {
    return this.#member.current && Boolean(this.phoneId && getCurrentPhone()?.model);
  }

  get isCurrentPhoneThePairedDevice(): boolean {
    // Without the check for paired, a missing deviceId and a missing phoneId would be equal, both
    // undefined.
    return this.paired && this.#config.deviceId === this.phoneId;
  }

  async pair(): Promise<void> {
    const { phoneId } = this;
    if (!phoneId) throw new Error('Not a mobile phone');
    this.#checkOwner();
    // A phoneId was found above, so there is a current phone and the assertion holds.
    await pairDevice({ deviceId: phoneId, deviceInfo: getCurrentPhone()!.model });
    void activateMember(this.#member.id, true);
  }

  async unpair(): Promise<void> {
    this.#checkOwner();
    await unpairDevice();
    void activateMember(this.#member.id, false);
  }

  /** The request names no member: the back end always pairs the phone with the signed-in account. */
  #checkOwner(): void {
    if (!this.#member.current) throw new Error('Can only pair owner');
  }
}
