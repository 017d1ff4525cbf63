import { Children, type ReactNode, useRef, useState } from 'react';
import { coreLocalise } from '../shell/text/localisationHelpers.ts';
import './carousel.css';

interface CarouselProps {
  /** What the slides are about, for those who cannot see them. */
  label: string;
  children: ReactNode;
}

/** Slides side by side, moved by hand. */
export function Carousel({ label, children }: CarouselProps) {
  const track = useRef<HTMLDivElement>(null);
  const [current, setCurrent] = useState(0);
  const slides = Children.toArray(children);

  const follow = () => {
    const { scrollLeft, clientWidth } = track.current!;
    setCurrent(Math.round(scrollLeft / clientWidth));
  };
  const show = (index: number) => {
    const { clientWidth } = track.current!;
    track.current!.scrollTo({ left: index * clientWidth, behavior: 'smooth' });
  };
  return (
    <section className="carousel" aria-label={label}>
      <div className="carousel_track" ref={track} onScroll={follow} tabIndex={0}>
        {slides}
      </div>
      <div className="carousel_dots">
        {slides.map((_, index) => (
          <button
            type="button"
            // The slides have no identity but their place.
            key={index}
            aria-label={`${coreLocalise('SlideTag')} ${index + 1}`}
            aria-current={index === current}
            onClick={() => show(index)}
          />
        ))}
      </div>
    </section>
  );
}
