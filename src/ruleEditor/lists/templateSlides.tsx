/*
 * Draws the slides of a carousel: one for a template, and a closing one with other ways to begin.
 * A tap on a template slide creates the scenario and navigates to the route that comes back, with
 * this slide noted for the way back. The closing slide creates something only when its second
 * entry is pressed.
 */
import { useState } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { ScenarioTemplate } from '../../records/scenarioTemplate.ts';
import { hasMissingDevice } from '../../rules/readyMade/templateAvailability.ts';
import { getRootPath } from '../../text/linkHelpers.ts';
import { replaceResourceLink } from '../../text/linkPlaceholders.ts';
import { coreLocalise, metadataLocalise } from '../../text/localisationHelpers.ts';
import { IconTitleListItem } from '../../ui/lists/iconTitleListItem.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { tappable } from '../../ui/tappable.ts';
import { RuleNotice } from '../rule/ruleNotice.tsx';
import { createScenarioLink } from './predefinedScenarioSetup.ts';
import { startCustomScenario } from './startCustomScenario.ts';

const { System } = staticConfig.generalStatic;
/**
 * Used for the closing slide and for templates that bring no image of their own.
 */
const pictures = 'images/svg_single/scenarios/';

/** One that cannot be loaded leaves its place empty. */
function Picture({ src }: { src: string }) {
  // A background image reports no failed load, so the img with the same source is there to notice
  // it and set this flag.
  const [isMissing, setMissing] = useState(false);
  if (isMissing) return null;
  return (
    <div className="template_picture" style={{ backgroundImage: `url("${src}")` }}>
      <img src={src} alt="" onError={() => setMissing(true)} />
    </div>
  );
}

interface TemplateCarouselItemProps {
  template: ScenarioTemplate;
  categoryId: string;
  /** Its place among the slides. */
  index: number;
}

export class TemplateCarouselItem extends PromiseTrackingPage<TemplateCarouselItemProps> {
  /**
   * The scenario is created first, since its link is needed at the end. The place to return to is
   * set before the last step; the other way round, the slide's path would be the one opened last.
   */
  #gotoPredefinedScenario(hasMissingDevices: boolean): void {
    const { template, categoryId, index } = this.props;
    const name = metadataLocalise(template.localization, template.ScenarioId);
    // Category and index go along, so that the summary path of slide 2 in 'LightingId' ends in
    // /LightingId/2. The flag for missing devices only changes the way of an abstract template.
    const link = createScenarioLink(name, template, categoryId, index, hasMissingDevices);
    entityCache.scenarioData.addOrUpdateObject('LoadingScenario', { name });
    // The way back leads to this slide.
    this.goInto(`/browsingByCategory/${categoryId}/${index}`);
    this.goTo(link);
  }

  override render() {
    const { template } = this.props;
    const { Image, Description, ScenarioId, localization } = template;
    // Worked out once per render for both the notice and the tap, so the route fits what the slide
    // shows.
    const hasMissingDevices = hasMissingDevice(template);
    // An image of the template is resolved against the template's own root path. Otherwise the id
    // makes the file name: 'X1' gives images/svg_single/scenarios/GR_ORX_Scenarios_X1.svg.
    const picture = Image
      ? replaceResourceLink(Image, getRootPath(template))
      : `${pictures}GR_ORX_Scenarios_${ScenarioId}.svg`;
    return (
      <div className="template_slide" {...tappable(() => this.#gotoPredefinedScenario(hasMissingDevices))}>
        <Picture src={picture} />
        {hasMissingDevices && (
          <RuleNotice icon={System.BrokenError}>
            {coreLocalise('PredefinedScenariosMissingDevicesHeader')}
          </RuleNotice>
        )}
        <h2>{metadataLocalise(localization, ScenarioId)}</h2>
        {Description && <p>{metadataLocalise(localization, Description)}</p>}
        {/* The tap is the slide's. */}
        <span className="button_square positive">
          {coreLocalise('PredefinedScenarios.CreateScenarioTag')}
        </span>
      </div>
    );
  }
}

/**
 * The first entry goes back to the page for adding a scenario, the second forward to the editor.
 * startCustomScenario is called inside the handler, because it adds a scenario: called while
 * rendering, it would add one at each draw.
 */
export class CreateScenarioSlide extends PromiseTrackingPage {
  override render() {
    return (
      <div className="template_slide">
        <Picture src={`${pictures}GR_Tavolu_RecommededScenariosCarousel_LastPage.svg`} />
        <h2>{coreLocalise('PredefinedScenarios.LastPage.HeadlineTag')}</h2>
        <div>
          <IconTitleListItem
            iconName={System.Proposal}
            title={coreLocalise('AddScenario_CreateTemplateScenarioHeadlineTag')}
            subtitle={coreLocalise('AddScenario_CreateTemplateScenarioSublineTag')}
            buttonClicked={() => this.goBackTo('/addScenario')}
          />
          <IconTitleListItem
            iconName={System.Individual}
            title={coreLocalise('AddScenario_CreateCustomScenarioHeadlineTag')}
            subtitle={coreLocalise('AddScenario_CreateCustomScenarioSublineTag')}
            buttonClicked={() => this.goTo(startCustomScenario())}
          />
        </div>
      </div>
    );
  }
}
