import { onDeInitialize } from '../data/deInitialisation.ts';
import { deepCopy } from '../plugins/deepCopy.ts';
import type { TemplateViewModel } from './templateViewModel.ts';

/** The one wizard that is open, or was last. All its pages edit the same view in place. */
class TemplateViewHolder {
  #current: TemplateViewModel | undefined;
  /** The view as it was when it was set. */
  #reference: TemplateViewModel | undefined;

  setView(view: TemplateViewModel | undefined): void {
    this.#current = view;
    this.#reference = deepCopy(view);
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
