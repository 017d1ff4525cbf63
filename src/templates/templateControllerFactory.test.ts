/*
 * Checks how the factory, the shared view holder and the wizard controllers work together, with
 * the registry replaced by one made-up wizard of four steps. On a reset the factory puts a view
 * into the holder, and later controllers get that same object, so the tests look at links, at the
 * dirty check and at what the holder still gives out. The holder outlives a single test, so it has
 * to be emptied before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { deInitialize } from '../data/domain/deInitialisation.ts';
import { Scenario } from '../rules/model/scenario.ts';
import { getController, getControllerForCurrentViewModel } from './templateControllerFactory.ts';
import { templateViewHolder } from './templateViewHolder.ts';
import type { TemplateViewModel } from './templateViewModel.ts';
import { TemplateWizardController } from './templateWizardController.ts';

/**
 * A function and not a constant, because the tests write to the position and metadata of the view
 * they get.
 */
const freshView = (): TemplateViewModel => ({
  templateId: 'WindowReduction',
  categoryId: 'DoorsId',
  position: 0,
  isInEditMode: false,
  metadata: { name: 'Windows', isActive: true, showActive: true },
  isInvalid: () => false,
});

class Controller extends TemplateWizardController {
  getScenario = () => new Scenario();
}

// Vitest lifts this call above the imports, so freshView and Controller may only be named inside
// functions that run later.
vi.mock('./templateRegistry.ts', () => ({
  getViewFromTemplateId: () => freshView(),
  getViewFromScenario: () => undefined,
  getControllerCreatorFromTemplateId: () => (viewModel: TemplateViewModel) =>
    new Controller({
      viewModel,
      templateId: 'WindowReduction',
      title: 'Open windows',
      numberOfSteps: 4,
      links: ['/browsingByCategory', '/type', '/sensors', '/behaviour', '/metadata/4', '/save'],
      summaryViewPlaceholderControl: () => null,
      editPlaceholderControl: () => null,
    }),
}));

beforeEach(() => templateViewHolder.setView(undefined));

test('a controller leads from step to step', () => {
  const controller = getController('WindowReduction', undefined, true);
  expect(controller.getStartLink('DoorsId', -1)).toBe('/type/DoorsId/-1');
  controller.setCurrentStep(1);
  controller.viewModel.position = 2;
  expect(controller.getBackLink()).toBe('/browsingByCategory/DoorsId/2');
  controller.viewModel.position = -1;
  expect(controller.getBackLink()).toBe('/home');
  controller.setCurrentStep('3');
  // Step 3 of 4: links[2] lies behind, links[4] ahead, and 3 / 4 * 100 gives 75.
  expect([controller.getBackLink(), controller.getNextLink(), controller.getProgressPercentage()]).toEqual([
    '/sensors',
    '/metadata/4',
    75,
  ]);
  // Number('none') is NaN, which falls back to step 0.
  controller.setCurrentStep('none');
  expect(controller.getProgressPercentage()).toBe(0);
});

test('all controllers edit the one view, each at its own step', () => {
  const first = getController('WindowReduction', undefined, true);
  const second = getController('WindowReduction');
  first.setCurrentStep(2);
  expect(second.currentStep).toBe(0);

  // The dirty check leaves the position out, while the name below counts.
  first.viewModel.position = 5;
  expect(second.viewIsDirty()).toBe(false);
  first.viewModel.metadata.name = 'Kitchen';
  expect(second.viewIsDirty()).toBe(true);
});

test('nobody gets a view that is not meant for him', () => {
  expect(getControllerForCurrentViewModel()).toBeUndefined();
  templateViewHolder.setView({ ...freshView(), isInEditMode: true });
  expect(templateViewHolder.isViewOf('WindowReduction', true)).toBe(true);
  expect(templateViewHolder.isViewOf('WindowReduction', false)).toBe(false);
  expect(templateViewHolder.isViewOf('HeatingRoom', true)).toBe(false);

  deInitialize();
  expect(getControllerForCurrentViewModel()).toBeUndefined();

  // A stored scenario that is gone leaves no view of the one opened before.
  getController('WindowReduction', undefined, true);
  getController('WindowReduction', 'gone', true);
  expect(templateViewHolder.getView()).toBeUndefined();
});
