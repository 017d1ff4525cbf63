/** The part of a view model that tells where its wizard was started. */
export abstract class WizardStart {
  /** Behind `categoryId` and `position`: a copy takes only fields. */
  startCategory: string;
  startPosition = 0;

  constructor(categoryId: string) {
    this.startCategory = categoryId;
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
