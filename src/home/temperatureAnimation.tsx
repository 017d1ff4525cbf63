import { staticConfig } from '../config/staticConfig.ts';

/** The weather over the roofs, above the categories. */
export function TemperatureAnimation() {
  const [page] = staticConfig.generalStatic.weatherType;
  return (
    <div className="temperature_animation">
      <iframe key={page} src={page} title="" aria-hidden tabIndex={-1} scrolling="no" />
    </div>
  );
}
