import type { ComponentType } from 'react';
import type { ScenarioTemplate } from '../records/scenarioTemplate.ts';
import type { Scenario } from '../rules/model/scenario.ts';
import type { ScenarioDeviceModel } from '../rules/model/scenarioModels.ts';
import { findTemplate } from '../rules/readyMade/templateLookups.ts';
import type { TemplateViewModel } from './templateViewModel.ts';

export interface TemplateWizardOptions<View> {
  viewModel: View;
  templateId: string;
  title: string;
  numberOfSteps: number;
  /** Routes by step: 0 is the carousel, then come the steps, last the page that saves. */
  links?: string[];
  /** The page that changes the devices or the room from the edit page. */
  editLocationLink?: string;
  summaryViewPlaceholderControl: ComponentType<any>;
  editPlaceholderControl: ComponentType<any>;
  /** Says what keeps the answers from being saved. */
  saveValidationPlaceholderControl?: ComponentType<any>;
}

/** What the page offers on which the user chooses another device. */
export interface DevicesObject {
  title: string;
  description: string;
  /** Goes back to the view model with the chosen device in it. */
  location?: { device?: ScenarioDeviceModel };
  selectedDevices: ScenarioDeviceModel[];
  allDevices: ScenarioDeviceModel[];
}

/** Leads through a wizard. Each page makes its own; they share the view model. */
export abstract class TemplateWizardController<View extends TemplateViewModel = TemplateViewModel> {
  readonly viewModel: View;
  readonly templateId: string;
  readonly title: string;
  readonly numberOfSteps: number;
  currentStep = 0;
  readonly #links: string[];
  readonly #options: TemplateWizardOptions<View>;
  readonly #template: ScenarioTemplate | undefined;
  #isDirty: (view: View) => boolean = () => false;

  constructor(options: TemplateWizardOptions<View>) {
    this.viewModel = options.viewModel;
    this.templateId = options.templateId;
    this.title = options.title;
    this.numberOfSteps = options.numberOfSteps;
    this.#links = [...(options.links ?? [])];
    this.#options = options;
    this.#template = findTemplate(options.templateId);
  }

  /** The editor's scenario of the answers. */
  abstract getScenario(isSaving?: boolean): Scenario;
  /** The same with the state device that had to be made first. */
  getScenarioWithVariableActuator?(deviceId: string): Scenario;
  getDevicesObject?(): DevicesObject;

  getSummaryViewPlaceholderControl(): ComponentType<any> {
    return this.#options.summaryViewPlaceholderControl;
  }
  getEditPlaceholderControl(): ComponentType<any> {
    return this.#options.editPlaceholderControl;
  }
  getSaveValidationPlaceholderControl(): ComponentType<any> | undefined {
    return this.#options.saveValidationPlaceholderControl;
  }

  /** Also takes the step as a route holds it. */
  setCurrentStep(step: number | string): void {
    this.currentStep = Math.trunc(Number(step)) || 0;
  }

  getStartLink(categoryId: string, position: number): string {
    return `${this.#links[1]}/${categoryId}/${position}`;
  }

  insertLinkAt(index: number, link: string): void {
    this.#links.splice(index, 0, link);
  }
  removeLinkAt(index: number): void {
    this.#links.splice(index, 1);
  }
  getLinkAt(index: number): string | undefined {
    return this.#links[index];
  }

  getEditLink(): string {
    return `/editAbstractScenario/${this.templateId}`;
  }
  getEditLocationLink(): string | undefined {
    return this.#options.editLocationLink;
  }

  getBackLink(): string | undefined {
    if (this.currentStep !== 1) return this.#links[this.currentStep - 1];
    const { categoryId, position } = this.viewModel;
    return position === -1 ? '/home' : `${this.#links[0]}/${categoryId}/${position}`;
  }
  getNextLink(): string | undefined {
    return this.#links[this.currentStep + 1];
  }

  getProgressPercentage(): number {
    return Math.trunc((this.currentStep / this.numberOfSteps) * 100);
  }
  getNumberOfSteps(): number {
    return this.numberOfSteps;
  }

  setIsDirtyCallback(isDirty: (view: View) => boolean): void {
    this.#isDirty = isDirty;
  }
  viewIsDirty(): boolean {
    return this.#isDirty(this.viewModel);
  }

  getScenarioPlugin(): ScenarioTemplate | undefined {
    return this.#template;
  }
}
