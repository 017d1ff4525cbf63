import { onDeInitialize } from '../data/stores/cleanUps.ts';
import { deepCopy } from '../plugins/deepCopy.ts';
import { followAnsweredDevices } from './answeredDevices.ts';
import type { TemplateViewModel } from './templateViewModel.ts';

/** The one wizard that is open, or was last. All its pages edit the same view in place. */
class TemplateViewHolder {
  #current: TemplateViewModel | undefined;
  /** The view as it was when it was set. */
  #reference: TemplateViewModel | undefined;
  #scenarioId: string | undefined;
  /** Somebody has removed a device that stood in the answers. */
  hasLostDevice = false;

  setView(view: TemplateViewModel | undefined): void {
    this.hasLostDevice = false;
    this.#current = view;
    this.#reference = deepCopy(view);
    this.#scenarioId = undefined;
  }

  /**
   * A new scenario gets a new id each time it is built from the view. Whatever is saved keeps the first one, or a
   * second attempt would make a second scenario.
   */
  settleId(scenario: { id: string }): void {
    this.#scenarioId ??= scenario.id;
    scenario.id = this.#scenarioId;
  }

  /** Also in the reference copy: what others have changed in the home, the user has not. */
  followHome(): void {
    for (const view of [this.#current, this.#reference]) {
      if (view && followAnsweredDevices(view)) this.hasLostDevice = true;
      view?.takeNewDevices?.();
    }
  }

  getView(asItWasSet = false): TemplateViewModel | undefined {
    return asItWasSet ? this.#reference : this.#current;
  }

  /**
   * Links, reloads and steps back open a wizard's pages also while the view is missing or another template's. A step
   * that only new scenarios go through doesn't accept that of a stored one: it would save over it.
   */
  isViewOf(templateId: string, alsoStored: boolean): boolean {
    const view = this.#current;
    return view?.templateId === templateId && (alsoStored || !view.isInEditMode);
  }
}

export const templateViewHolder = new TemplateViewHolder();

onDeInitialize(() => templateViewHolder.setView(undefined));
