/*
 * Draws the sentence of one template interaction, with its devices, services and values as links
 * to the pages where they are chosen. The stored text is split into segments, and each is read as
 * static text or as a link of some kind. Whether a link can be tapped depends on the whole
 * scenario, on the read-only marks of the interaction and, for a service, on whether it is there.
 * A tap leads by the kind of the segment to its route.
 */
import type { ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { isShcQuorelOrVirtual } from '../../data/domain/currentShc.ts';
import { getSmartCodesServicesLink } from '../../data/domain/servicesLink.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { getServices } from '../../plugins/productHelpers.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import { getScenarioDeviceByInteraction } from '../../rules/offer/scenarioDeviceHelpers.ts';
import { findTemplate } from '../../rules/readyMade/templateLookups.ts';
import {
  getBehaviourValueText,
  getDeviceText,
  getStaticText,
  readTemplateSegment,
  splitTemplateInteractionText,
  type TemplateSegment,
} from '../../rules/readyMade/templateTextParser.ts';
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
}

/** The page of the service that the interaction uses, else the list of services. */
function serviceRouteOf({ capability }: ScenarioInteraction): string {
  // A service matches if its type occurs anywhere in one of the capability's device uids. An
  // interaction without a capability matches none and gets the list.
  const service = getServices().find(({ type }) => capability?.deviceUid.some((uid) => uid.includes(type)));
  if (!service) return getSmartCodesServicesLink();
  return isShcQuorelOrVirtual()
    ? `/smartCodeServiceDetails/${service.type}`
    : `/serviceDetails/${service.type}/${service.version}`;
}

/** One interaction of a ready-made rule as its part of the sentence. Devices and values in it are links. */
export class TemplateInteractionText extends PromiseTrackingPage<TemplateInteractionTextProps> {
  /**
   * A value is opened only after a device has been chosen: with an empty device list, a tap on it
   * does nothing.
   */
  #open(kind: TemplateSegment['kind']): void {
    const { interaction } = this.props;
    if (kind === 'device') this.goTo(editInteraction(interaction, 'specifyDevices'));
    else if (kind === 'service') this.goTo(serviceRouteOf(interaction));
    else if (interaction.devices.length) this.goTo(editInteraction(interaction, 'specifyBehaviourValue'));
  }

  #link(kind: TemplateSegment['kind'], look: string | false, text: string) {
    const open = (event: { preventDefault(): void }) => {
      // Keeps the browser from following the '#' of the link, which would change the address next
      // to the page's own navigation.
      event.preventDefault();
      this.#open(kind);
    };
    return (
      <a href="#" className={classes('trigger', look)} {...tappable(open)}>
        {text}
      </a>
    );
  }

  #devices({ kind, display }: TemplateSegment, isReadOnly: boolean): ReactNode {
    const { interaction } = this.props;
    const text = getDeviceText(display, interaction.devices);
    const isAvailable = getScenarioDeviceByInteraction(interaction).length > 0;
    // A service that is there leaves nothing to choose and becomes plain text. One that is missing
    // stays a link with the error look, which leads to the service's page.
    if (interaction.deviceReadOnly || isReadOnly || (kind === 'service' && isAvailable)) {
      // The mark for a synced device is left out when the whole scenario is read-only, since
      // nothing can be changed there anyway.
      const isSynced = !isReadOnly && interaction.syncId;
      return <span className={isSynced ? 'synced' : undefined}> {text} </span>;
    }
    return this.#link(kind, !isAvailable && 'error', text);
  }

  #value({ kind, display }: TemplateSegment, isReadOnly: boolean): ReactNode {
    const { scenario, interaction } = this.props;
    const { behaviourValueReadOnly, behaviourBubbleReadOnly, devices, tags } = interaction;
    const template = findTemplate(scenario.tags[TEMPLATE_ID])!;
    const text = getBehaviourValueText(display, interaction, template, tags[TEMPLATE_GROUP_ID]);
    // Both marks are needed to lock the value. With just one of them set, something can still be
    // edited behind the link.
    if (isReadOnly || (behaviourValueReadOnly && behaviourBubbleReadOnly)) {
      return <span className="template_value">{text}</span>;
    }
    // What is still to be chosen keeps the user from going on.
    const isOpen = devices.length === 0 || !interaction.isValid();
    // The invalid look depends on the interaction and not on the text, so a value that already
    // reads well is still marked while no device is chosen.
    return this.#link(kind, isOpen ? 'template_value invalid' : 'template_value', text);
  }

  #segment(segment: string, isReadOnly: boolean): ReactNode {
    const { devices } = this.props.interaction;
    const link = readTemplateSegment(segment);
    if (!link) return <Markup as="span" text={getStaticText(segment, devices.length)} />;
    // A link without display text is left out altogether, whereas a segment that is no link is
    // drawn as static text.
    if (!link.display) return null;
    return link.kind === 'behaviour' ? this.#value(link, isReadOnly) : this.#devices(link, isReadOnly);
  }

  override render() {
    const { scenario, interaction } = this.props;
    // A stored scenario can be changed only in edit mode. One just made from a template is not in
    // the cache yet, so its links work from the start.
    const scenarioReadOnly = entityCache.scenarios.has(scenario.id) && !scenario.isInEditMode;
    // A text that yields no segments gives an empty paragraph.
    const segments = splitTemplateInteractionText(interaction.predefinedStoreText) ?? [];
    return (
      <p className="list_item template_text">
        {segments.map((segment, position) => (
          // The text stands still: a piece has no identity but its place.
          <span key={position}>{this.#segment(segment, scenarioReadOnly)}</span>
        ))}
      </p>
    );
  }
}
