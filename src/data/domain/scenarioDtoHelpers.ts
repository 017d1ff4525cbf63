import { staticConfig } from '../../config/staticConfig.ts';
import type { InteractionDto, RuleDto } from '../../records/ruleRecords.ts';
import { byName } from '../../text/nameOrder.ts';
import { toShcTime } from './shcTimeHelpers.ts';

const { DescriptionTag, RunFromUiTag, TEMPLATE_ID } = staticConfig.generalStatic;

/** Made by the home itself or by a service: no list shows it. */
export const isInternal = (scenario: InteractionDto | undefined): boolean =>
  Boolean(scenario?.isInternal || scenario?.tags?.uiManaged);

export const isActive = ({ validFrom, validTo }: InteractionDto): boolean =>
  !validFrom || !validTo || toShcTime(validTo).valueOf() > Date.now();

/** A rule set is switched off by a validity that lies in the past. */
export function setActive(scenario: InteractionDto, active: boolean): void {
  delete scenario.validFrom;
  delete scenario.validTo;
  if (active) return;
  const past = new Date();
  past.setFullYear(2000);
  scenario.validFrom = past.toISOString();
  scenario.validTo = past.toISOString();
}

export const filterScenarios = (scenarios: readonly InteractionDto[]): InteractionDto[] =>
  scenarios.filter((scenario) => !isInternal(scenario)).toSorted(byName(({ name }) => name));

export const getScenarioTemplateId = ({ tags }: InteractionDto): string | undefined => tags?.[TEMPLATE_ID];

export const getScenarioDescriptionFromDTO = ({ tags }: InteractionDto): string | undefined =>
  tags?.[DescriptionTag];

/** The first rule that the user may start by hand. */
export const hasViaUiTrigger = ({ rules }: InteractionDto): RuleDto | undefined =>
  rules?.find(({ tags }) => tags?.[RunFromUiTag]);
