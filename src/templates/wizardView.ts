import type { ScenarioMetadata } from '../rules/model/scenario.ts';

/** What the view models of all wizards hold. */
export abstract class WizardView {
  isInEditMode = false;
  hasUnreadDevices = false;
  metadata: ScenarioMetadata;
  /** Behind `categoryId` and `position`: a copy takes only fields. */
  startCategory: string;
  startPosition = 0;

  constructor(categoryId: string) {
    this.startCategory = categoryId;
    this.metadata = { name: '', description: '', category: categoryId, isActive: true, showActive: true };
  }

  get categoryId(): string {
    return this.startCategory;
  }
  /** An empty value keeps the old one, and so does the one that routes have for none. */
  set categoryId(categoryId: string | undefined) {
    if (categoryId && categoryId !== '-1') this.startCategory = categoryId;
  }

  get position(): number {
    return this.startPosition;
  }
  /** Also takes it as a route holds it. */
  set position(position: number | string | undefined) {
    this.startPosition = Math.trunc(Number(position)) || 0;
  }
}
