/*
 * Shows the templates of one category as a carousel that ends with a slide for creating a
 * scenario. The category id and the slide to start at come from the address; the category's name
 * and the state of the central unit come from stores.
 */
import { getCategoryName } from '../../categories/categoryHelpers.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { isShcQuorelOrVirtual } from '../../data/domain/currentShc.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { getPredefinedScenarios } from '../../rules/readyMade/predefinedScenarios.ts';
import { getTemplates } from '../../rules/readyMade/templateLookups.ts';
import { Carousel } from '../../ui/lists/carousel.tsx';
import { Header } from '../../ui/pages/header.tsx';
import { useStore } from '../../ui/useHome.tsx';
import { CreateScenarioSlide, TemplateCarouselItem } from './templateSlides.tsx';
import './templateSlides.css';

const { LAYER_TYPE } = staticConfig.generalStatic;

interface BrowsingByCategoryPageProps {
  /**
   * Text from the address, turned into a slide index below: '3' gives 3, while a missing,
   * unreadable or negative one gives 0.
   */
  params: { categoryId: string; position?: string };
}

/** The templates of a category, one to a slide. Each choice puts its slide into the address, for the way back. */
export function BrowsingByCategoryPage({
  params: { categoryId, position = '' },
}: BrowsingByCategoryPageProps) {
  const category = useStore('categories', ({ plugins }) =>
    plugins.find(({ CategoryId }) => CategoryId === categoryId),
  );
  // The central unit can speak to the devices of its own layer. It has it until it says otherwise.
  const hasAllLayers = useStore(
    'shc',
    ({ state }) => !isShcQuorelOrVirtual() || state.zelvioLayerAttached?.value !== false,
  );
  // An id that is not in the store serves as its own title.
  const title = category ? getCategoryName(category) : categoryId;
  // Filtered before the slides are numbered, so an index counts the slides on show. A template of
  // any other layer, or of none, stays.
  const offered = getPredefinedScenarios(getTemplates(), categoryId).filter(
    ({ Layer }) => hasAllLayers || Layer !== LAYER_TYPE.ZELVIO,
  );
  // Keyed by category, the carousel is mounted anew when the category changes and does not keep
  // the old one's slide.
  return (
    <div className="template_carousel">
      <Header
        localisedTitle={title}
        onClick={() =>
          NavigationHistoryCache.goBackTo(NavigationHistoryCache.getBackUrlFrom('/browsingByCategory'))
        }
      />
      <Carousel key={categoryId} slideIndex={Math.max(0, Number.parseInt(position, 10) || 0)} label={title}>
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
