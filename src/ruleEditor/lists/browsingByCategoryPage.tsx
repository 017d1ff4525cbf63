import { getCategoryName } from '../../categories/categoryHelpers.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { isShcQuorelOrVirtual } from '../../data/domain/currentShc.ts';
import type { ScenarioTemplate } from '../../records/scenarioTemplate.ts';
import { getPredefinedScenarios } from '../../rules/readyMade/predefinedScenarios.ts';
import { getTemplates } from '../../rules/readyMade/templateLookups.ts';
import { Carousel } from '../../ui/lists/carousel.tsx';
import { PageHeader } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../../ui/svgButton.tsx';
import { CreateScenarioSlide, TemplateCarouselItem } from './templateSlides.tsx';
import './templateSlides.css';

const { LAYER_TYPE } = staticConfig.generalStatic;

interface BrowsingByCategoryPageProps {
  params: { categoryId: string; position?: string };
}

interface State {
  /** The category's name. */
  category: string;
  scenarios: ScenarioTemplate[];
  /** The central unit can speak to the devices of its own layer. */
  zelvioLayerAttached: boolean;
}

/** The templates of a category, one to a slide. */
class TemplatesOfCategory extends StoreConnectedPage<BrowsingByCategoryPageProps, State> {
  /** The first one shown. Each choice puts its slide into the address, for the way back: the carousel stands still. */
  readonly #slide = Math.max(0, Number.parseInt(this.props.params.position ?? '', 10) || 0);

  constructor(props: BrowsingByCategoryPageProps) {
    super(props);
    const { categoryId } = props.params;
    this.connect('categories', ({ plugins }) => {
      const category = plugins.find(({ CategoryId }) => CategoryId === categoryId);
      return { category: category ? getCategoryName(category) : categoryId };
    });
    this.connect('scenarios', () => ({
      scenarios: getPredefinedScenarios(getTemplates(), categoryId),
    }));
    // The slides say which devices are missing. The store also tells of their states.
    this.observe('devices', ({ devices }) => devices && this.forceUpdate());
    this.connect(
      'shc',
      ({ state }) => ({
        zelvioLayerAttached: isShcQuorelOrVirtual() && Boolean(state.zelvioLayerAttached?.value),
      }),
      (next, current) => next.zelvioLayerAttached !== current.zelvioLayerAttached,
    );
  }

  override render() {
    const { category, scenarios, zelvioLayerAttached } = this.state;
    const { categoryId } = this.props.params;
    const hasAllLayers = zelvioLayerAttached || !isShcQuorelOrVirtual();
    const offered = scenarios.filter(({ Layer }) => hasAllLayers || Layer !== LAYER_TYPE.ZELVIO);
    return (
      <div className="template_carousel">
        <PageHeader title={category}>
          <SvgButton icon="back" onClick={() => this.goBackTo(this.getBackUrl('/browsingByCategory'))} />
        </PageHeader>
        <Carousel slideIndex={this.#slide} label={category}>
          {offered.map((template, index) => (
            <TemplateCarouselItem
              key={template.ScenarioId}
              template={template}
              categoryId={categoryId}
              index={index}
            />
          ))}
          <CreateScenarioSlide />
        </Carousel>
      </div>
    );
  }
}

/** Made anew for each category. */
export const BrowsingByCategoryPage = (props: BrowsingByCategoryPageProps) => (
  <TemplatesOfCategory key={props.params.categoryId} {...props} />
);
