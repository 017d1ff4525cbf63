import { Children, Component, createRef, type ReactNode } from 'react';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { wantsLessMotion } from '../pages/scrollArea.ts';
import './carousel.css';

export interface CarouselProps {
  slideIndex?: number;
  /** Of a move by the dots or by a new `slideIndex`, in milliseconds. */
  speed?: number;
  /** Taken, but without effect: a swipe past the last slide ends as the phone does it everywhere. */
  edgeEasing?: string;
  /** After a move by the user. */
  onSlideChange?: (index: number) => void;
  /** For more slides than dots have room. */
  hideDots?: boolean;
  /** For hundreds of slides: only those near the one shown are there. */
  onlyNear?: boolean;
  /** What the slides are about, for those who cannot see them. */
  label?: string;
  children?: ReactNode;
}

/** A child that is left out, as in `condition && <Slide />`, is no slide. */
const countOf = (children: ReactNode): number => Children.toArray(children).length;

const slowingDown = (part: number): number => 1 - (1 - part) ** 3;

const RoomFor = ({ slides }: { slides: number }) =>
  slides > 0 && <div style={{ flex: `0 0 ${slides * 100}%` }} />;

/** Slides side by side, moved by a swipe, by the dots or by the owner. */
export class Carousel extends Component<CarouselProps, { current: number }> {
  readonly #track = createRef<HTMLDivElement>();
  /** The slide that the user or the owner knows to be shown. */
  #reached = this.props.slideIndex ?? 0;
  /** Of the movement under way, else 0. */
  #frame = 0;

  override state = { current: this.#reached };

  override componentDidMount(): void {
    window.addEventListener('resize', this.#layOut);
    this.#layOut();
  }

  override componentDidUpdate(before: CarouselProps): void {
    const { slideIndex = 0, children } = this.props;
    if (slideIndex !== (before.slideIndex ?? 0) && slideIndex !== this.state.current)
      this.#moveTo(slideIndex);
    else if (countOf(children) !== countOf(before.children)) this.#layOut();
  }

  override componentWillUnmount(): void {
    window.removeEventListener('resize', this.#layOut);
    cancelAnimationFrame(this.#frame);
  }

  #count(): number {
    return countOf(this.props.children);
  }

  #slideWidth(): number {
    return this.#track.current!.scrollWidth / (this.#count() || 1);
  }

  /** Puts the slide shown back into its place, or the last one when it is gone. */
  #layOut = () => {
    this.#stop();
    const count = this.#count();
    if (count === 0) return;
    const current = Math.min(this.state.current, count - 1);
    this.#reached = current;
    if (current !== this.state.current) this.setState({ current });
    this.#track.current!.scrollLeft = current * this.#slideWidth();
  };

  #stop = () => {
    cancelAnimationFrame(this.#frame);
    this.#frame = 0;
    this.#track.current!.style.scrollSnapType = '';
  };

  #moveTo(index: number, isByUser = false): void {
    if (this.#count() === 0) {
      // The slides are still to come.
      this.setState({ current: index });
      return;
    }
    const track = this.#track.current!;
    const target = Math.min(index, this.#count() - 1);
    const { speed = 500 } = this.props;
    const duration = wantsLessMotion() ? 0 : speed;
    const from = track.scrollLeft;
    const way = target * this.#slideWidth() - from;
    const begin = performance.now();
    this.#stop();
    // Snapping would pull each step back.
    track.style.scrollSnapType = 'none';
    this.setState({ current: target });

    const move = (now: number) => {
      const part = duration > 0 ? Math.min(1, Math.max(0, now - begin) / duration) : 1;
      track.scrollLeft = from + way * slowingDown(part);
      if (part < 1) {
        this.#frame = requestAnimationFrame(move);
        return;
      }
      this.#stop();
      if (isByUser) this.#arriveAt(target);
      else this.#reached = target;
    };
    this.#frame = requestAnimationFrame(move);
  }

  #arriveAt(index: number): void {
    if (index === this.#reached) return;
    this.#reached = index;
    this.props.onSlideChange?.(index);
  }

  /** The dots follow the finger; a slide is reached once it stands in its place. */
  #follow = () => {
    const width = this.#slideWidth();
    if (this.#frame || width === 0) return;
    const position = this.#track.current!.scrollLeft / width;
    const current = Math.round(position);
    if (current !== this.state.current) this.setState({ current });
    if (Math.abs(position - current) * width < 1) this.#arriveAt(current);
  };

  override render() {
    const slides = Children.toArray(this.props.children);
    const { current } = this.state;
    const begin = this.props.onlyNear ? Math.max(0, current - 2) : 0;
    const near = this.props.onlyNear ? slides.slice(begin, current + 3) : slides;
    // One alone is no stop for the keyboard, nor counted aloud: it may be a picture without words.
    const areMany = slides.length > 1;
    return (
      <section className="carousel" aria-label={this.props.label}>
        <div
          className="carousel_track"
          ref={this.#track}
          tabIndex={areMany ? 0 : undefined}
          onScroll={this.#follow}
          onPointerDown={this.#stop}
        >
          <RoomFor slides={begin} />
          {/* Keeps their keys: a frame loads anew in another slide. */}
          {Children.map(near, (slide, index) => (
            <div
              className="carousel_slide"
              role="group"
              aria-label={areMany ? `${begin + index + 1} / ${slides.length}` : undefined}
            >
              {slide}
            </div>
          ))}
          <RoomFor slides={slides.length - begin - near.length} />
        </div>
        {areMany && !this.props.hideDots && (
          <div className="carousel_dots">
            {slides.map((_, index) => (
              <button
                type="button"
                key={index}
                aria-label={`${coreLocalise('SlideTag')} ${index + 1}`}
                aria-current={index === this.state.current}
                onClick={() => this.#moveTo(index, true)}
              />
            ))}
          </div>
        )}
      </section>
    );
  }
}
