/*
 * Derives what is shown of a scenario from its stored record and tags, and tells whether it is
 * tagged for the home screen.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { isActive } from '../../data/domain/scenarioDtoHelpers.ts';
import type { InteractionDto, RecordTags } from '../../records/ruleRecords.ts';
import type { ScenarioMetadata } from '../model/scenario.ts';
import { isTemplateActive } from './templateLookups.ts';

const { AddToHomeScreenTag, CategoryTag, DescriptionTag, TEMPLATE_ID } = staticConfig.generalStatic;

/**
 * Any text that is not empty counts, even "false".
 */
export const handleAddToHomeScreenTag = (tags: RecordTags | undefined): boolean =>
  Boolean(tags?.[AddToHomeScreenTag]);

/**
 * Without a known template showActive is true, as isTemplateActive falls back to that.
 */
export const getScenarioMetadata = (scenario: InteractionDto): ScenarioMetadata => ({
  name: scenario.name,
  description: scenario.tags?.[DescriptionTag] ?? '',
  // Another app may store an empty one, which would keep the rule from being saved.
  category: scenario.tags?.[CategoryTag] || undefined,
  isActive: isActive(scenario),
  showActive: isTemplateActive(scenario.tags?.[TEMPLATE_ID]),
});
