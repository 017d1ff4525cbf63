/** What was found out of each device, kept until its owner hears that the device has changed. */
export class DeviceMemory {
  readonly #answers = new Map<string, Map<string, unknown>>();

  /** The answers to a question by device, to read and to fill. */
  about<T>(question: string): Map<string, T> {
    let answers = this.#answers.get(question);
    if (!answers) this.#answers.set(question, (answers = new Map()));
    return answers as Map<string, T>;
  }

  forget(deviceId: string): void {
    for (const answers of this.#answers.values()) answers.delete(deviceId);
  }

  forgetAll(): void {
    this.#answers.clear();
  }
}
