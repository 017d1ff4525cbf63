import type { ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { isShcQuorelOrVirtual } from '../../data/domain/currentShc.ts';
import { getSmartCodesServicesLink } from '../../data/domain/servicesLink.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { log } from '../../log/log.ts';
import { getServices } from '../../plugins/productHelpers.ts';
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import { getScenarioDeviceByInteraction } from '../../rules/offer/scenarioDeviceHelpers.ts';
import { generateInteraction } from '../../rules/readyMade/predefinedInteractionGenerator.ts';
import { findTemplate } from '../../rules/readyMade/templateLookups.ts';
import {
  getBehaviourValueText,
  getDeviceText,
  getStaticText,
  readTemplateSegment,
  splitTemplateInteractionText,
  type TemplateSegment,
} from '../../rules/readyMade/templateTextParser.ts';
import { createSaveCallbacks } from '../../rules/stored/saveCallbacks.ts';
import { classes } from '../../ui/classes.ts';
import { Markup } from '../../ui/markup.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { tappable } from '../../ui/tappable.ts';
import { editInteraction } from '../steps/interactionRoad.ts';
import './templateInteractionText.css';

const { TEMPLATE_GROUP_ID, TEMPLATE_ID } = staticConfig.generalStatic;

export interface TemplateInteractionTextProps {
  scenario: Scenario;
  interaction: ScenarioInteraction;
  /** "cancel" leaves the interaction as it is. */
  cancel?: string;
}

/** The page of the service that the interaction uses, else the list of services. */
function serviceRouteOf({ capability }: ScenarioInteraction): string {
  const service = getServices().find(({ type }) => capability?.deviceUid.some((uid) => uid.includes(type)));
  if (!service) return getSmartCodesServicesLink();
  return isShcQuorelOrVirtual()
    ? `/smartCodeServiceDetails/${service.type}`
    : `/serviceDetails/${service.type}/${service.version}`;
}

/** One interaction of a ready-made rule as its part of the sentence. Devices and values in it are links. */
export class TemplateInteractionText extends PromiseTrackingPage<TemplateInteractionTextProps> {
  override componentDidMount(): void {
    super.componentDidMount();
    if (this.props.cancel !== 'cancel') this.#complete();
  }

  /** That of the rule itself: the pages for devices and values work on a copy, which may have been given up. */
  get #interaction(): ScenarioInteraction | undefined {
    const { scenario, interaction } = this.props;
    return scenario.getInteractionFromRule(interaction.ruleId, interaction.id);
  }

  /** All texts of the page complete the one scenario that it was given, and publish that. */
  #complete(): void {
    const { scenario } = this.props;
    const interaction = this.#interaction;
    const template = findTemplate(scenario.tags[TEMPLATE_ID]);
    if (!interaction || !template) return;
    const { id, ruleId } = interaction;
    const callbacks = createSaveCallbacks({ ruleId, interactionId: id });
    generateInteraction(scenario, interaction, template, callbacks);
    if (!interaction.capability) {
      log.warn(
        `Unable to find capability for interactionId: ${id}. Interaction condition will be removed from scenario.`,
      );
      scenario.deleteInteractionFromRule(ruleId, id);
    }
    currentScenarioActions.updateScenario(scenario);
  }

  #interactionLinkClick(interaction: ScenarioInteraction, kind: TemplateSegment['kind']): void {
    if (kind === 'device') this.goTo(editInteraction(interaction, 'specifyDevices'));
    else if (kind === 'service') this.goTo(serviceRouteOf(interaction));
    else if (interaction.devices.length) this.goTo(editInteraction(interaction, 'specifyBehaviourValue'));
  }

  #link(interaction: ScenarioInteraction, kind: TemplateSegment['kind'], look: string | false, text: string) {
    const open = (event: { preventDefault(): void }) => {
      event.preventDefault();
      this.#interactionLinkClick(interaction, kind);
    };
    return (
      <a href="#" className={classes('trigger', look)} {...tappable(open)}>
        {text}
      </a>
    );
  }

  #devices(
    interaction: ScenarioInteraction,
    { kind, display }: TemplateSegment,
    isReadOnly: boolean,
  ): ReactNode {
    const text = getDeviceText(display, interaction.devices);
    const isAvailable = getScenarioDeviceByInteraction(interaction).length > 0;
    if (interaction.deviceReadOnly || isReadOnly || (kind === 'service' && isAvailable)) {
      const isSynced = !isReadOnly && interaction.syncId;
      return <span className={isSynced ? 'synced' : undefined}> {text} </span>;
    }
    return this.#link(interaction, kind, !isAvailable && 'error', text);
  }

  #value(
    interaction: ScenarioInteraction,
    { kind, display }: TemplateSegment,
    isReadOnly: boolean,
  ): ReactNode {
    const { behaviourValueReadOnly, behaviourBubbleReadOnly, devices, tags } = interaction;
    const template = findTemplate(this.props.scenario.tags[TEMPLATE_ID])!;
    const text = getBehaviourValueText(display, interaction, template, tags[TEMPLATE_GROUP_ID]);
    if (isReadOnly || (behaviourValueReadOnly && behaviourBubbleReadOnly)) {
      return <span className="template_value">{text}</span>;
    }
    // What is still to be chosen keeps the user from going on.
    const isOpen = devices.length === 0 || !interaction.isValid();
    return this.#link(interaction, kind, isOpen ? 'template_value invalid' : 'template_value', text);
  }

  #segment(interaction: ScenarioInteraction, segment: string, isReadOnly: boolean): ReactNode {
    const link = readTemplateSegment(segment);
    if (!link) return <Markup as="span" text={getStaticText(segment, interaction.devices.length)} />;
    if (!link.display) return null;
    return link.kind === 'behaviour'
      ? this.#value(interaction, link, isReadOnly)
      : this.#devices(interaction, link, isReadOnly);
  }

  override render() {
    const interaction = this.#interaction;
    if (!interaction?.capability) return null;
    const { scenario } = this.props;
    const scenarioReadOnly = entityCache.scenarios.has(scenario.id) && !scenario.isInEditMode;
    const segments = splitTemplateInteractionText(interaction.predefinedStoreText) ?? [];
    return (
      <p className="list_item template_text">
        {segments.map((segment, position) => (
          // The text stands still: a piece has no identity but its place.
          <span key={position}>{this.#segment(interaction, segment, scenarioReadOnly)}</span>
        ))}
      </p>
    );
  }
}
