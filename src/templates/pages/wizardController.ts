import { useState } from 'react';
import type { TemplateWizardController } from '../templateWizardController.ts';

/** From the route of a wizard's first page. */
export interface WizardStartParams {
  categoryId?: string;
  position?: string;
}

/** A page's own controller, which stands at the page's step. */
export function useWizardController<C extends TemplateWizardController<any>>(
  getController: () => TemplateWizardController<any>,
  step: number,
  start?: WizardStartParams,
): C {
  const [controller] = useState(() => {
    const own = getController() as C;
    own.setCurrentStep(step);
    if (start) {
      own.viewModel.categoryId = start.categoryId;
      own.viewModel.position = start.position;
    }
    return own;
  });
  return controller;
}
