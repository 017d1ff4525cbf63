import { useReducer, useState } from 'react';
import type { TemplateWizardController } from '../templateWizardController.ts';

/** From the route of a wizard's first page. */
export interface WizardStartParams {
  categoryId?: string;
  position?: string;
}

/** On the first page: the wizard notes where it was opened. */
export function startWizard(
  controller: TemplateWizardController<any>,
  { categoryId, position }: WizardStartParams,
): void {
  controller.setCurrentStep(1);
  Object.assign(controller.viewModel, { categoryId, position });
}

/** A page's own controller, which stands at the page's step. */
export function useWizardController<C extends TemplateWizardController<any>>(
  getController: () => TemplateWizardController<any>,
  step: number,
  start?: WizardStartParams,
): C {
  const [controller] = useState(() => {
    const own = getController() as C;
    if (start) startWizard(own, start);
    else own.setCurrentStep(step);
    return own;
  });
  return controller;
}

/** For pages that change the answers, which stand in the view model. */
export function useRedraw(): () => void {
  const [, redraw] = useReducer((changes: number) => changes + 1, 0);
  return redraw;
}
