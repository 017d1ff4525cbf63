import { getIcon } from '../categories/homeCategoryData.ts';
import { actions } from '../data/stores/actionSets.ts';
import type { Timer } from '../data/transport/promiseUtils.ts';
import type { TipRecord, TipSlide } from '../records/tipRecord.ts';
import { coreLocalise, metadataLocalise } from '../text/localisationHelpers.ts';
import { getInfosFromTips } from '../text/placeholders.ts';
import { Carousel } from '../ui/lists/carousel.tsx';
import { ifChanged, StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { TemperatureAnimation } from './temperatureAnimation.tsx';

interface TipsState {
  /** The tip that was due when the screen was made. */
  initial?: TipRecord;
  current?: TipRecord;
  /** The last slide that was reached. */
  furthest: number;
}

function TipSlide({ slide, tip }: { slide: TipSlide; tip: TipRecord }) {
  const pieces = getInfosFromTips(metadataLocalise(tip.localization, slide.Description));
  return (
    <div className="tip">
      <h2>{metadataLocalise(tip.localization, slide.Title)}</h2>
      <p>
        {/* Every other piece names an icon. */}
        {pieces.map((piece, position) => {
          if (position % 2 === 0) return piece;
          const icon = getIcon(piece);
          return icon && <SvgIcon key={position} iconName={icon} />;
        })}
      </p>
    </div>
  );
}

/** A tip for the user; behind it, and without one, the weather. */
export class TipsCarousel extends StoreConnectedPage<object, TipsState> {
  #reading?: Timer<void>;

  constructor(props: object) {
    super(props);
    this.state = { furthest: 0 };
    this.connect('tips', ({ current }) => ({ current, initial: this.state.initial ?? current }), ifChanged);
  }

  #reach = (slide: number): void => {
    const { initial, furthest } = this.state;
    this.setState({ furthest: Math.max(furthest, slide) });
    if (slide !== initial?.Slides?.length) return;
    this.#reading?.cancel();
    this.#reading = this.defer(() => {
      // The next one may be due by now, which nobody has seen.
      if (this.state.current === initial) actions.markTipRead();
    }, 500);
  };

  override render() {
    const { initial, current, furthest } = this.state;
    if (!initial?.Slides?.length) return <TemperatureAnimation />;
    // Once the tip is read, the picture stays where it is: another one would load anew.
    const slides = current === initial ? initial.Slides : [];
    return (
      <Carousel label={coreLocalise('TipsTag')} onSlideChange={this.#reach}>
        {slides.map((slide, position) => (
          <TipSlide key={position} slide={slide} tip={initial} />
        ))}
        {/* The moving picture costs much, and few swipe that far. */}
        {furthest < slides.length - 1 ? <div className="temperature_animation" /> : <TemperatureAnimation />}
      </Carousel>
    );
  }
}
