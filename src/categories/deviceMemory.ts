import type { Device } from '../records/records.ts';

interface Answers {
  list: readonly Device[];
  /** In the order of the list. */
  found: unknown[];
  outdated: Set<Device>;
}

/** What was found out of each device, kept until its owner hears that the device has changed. */
export class DeviceMemory {
  readonly #answers = new Map<string, Answers>();

  /** In the order of the list. Of a list seen before, only the devices that have changed are asked again. */
  about<T>(question: string, list: readonly Device[], ask: (device: Device) => T): readonly T[] {
    let answers = this.#answers.get(question);
    if (answers?.list !== list) {
      answers = { list, found: list.map(ask), outdated: new Set() };
      this.#answers.set(question, answers);
    }
    for (const device of answers.outdated) answers.found[list.indexOf(device)] = ask(device);
    answers.outdated.clear();
    return answers.found as T[];
  }

  forget(device: Device): void {
    for (const { list, outdated } of this.#answers.values()) if (list.includes(device)) outdated.add(device);
  }

  forgetAll(): void {
    this.#answers.clear();
  }
}
