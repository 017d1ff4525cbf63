/*
 * Turns a service's status into a word and a coloured or plain mark, using the status values from
 * the static configuration.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import './serviceStatusIndicator.css';

const { ACTIVE, ERROR } = staticConfig.generalStatic.SERVICE_STATUS;

/**
 * Only these two states have entries; any other status, also a missing one, falls back to the
 * inactive word and look.
 */
const wordTags: Record<string, TextTag> = { [ACTIVE]: 'ActiveTag', [ERROR]: 'ServiceErrorTag' };
const looks: Record<string, string> = { [ACTIVE]: 'active', [ERROR]: 'error' };

export const serviceStatusText = (status = ''): string => coreLocalise(wordTags[status] ?? 'InactiveTag');

/** A small mark, whose word is only heard. */
export const ServiceStatusIndicator = ({ status = '' }: { status?: string }) => (
  <span
    className={`state_indicator ${looks[status] ?? 'inactive'}`}
    role="img"
    aria-label={serviceStatusText(status)}
  />
);
