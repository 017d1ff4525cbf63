import { useEffect, useState } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { idle } from '../data/transport/promiseUtils.ts';

/** The weather over the roofs, above the categories. */
export function TemperatureAnimation() {
  const [page] = staticConfig.generalStatic.weatherType;
  // A page of its own takes longer than the rest of the home screen.
  const [isDue, setDue] = useState(false);
  useEffect(() => void idle().then(() => setDue(true)), []);
  return (
    <div className="temperature_animation">
      {isDue && <iframe key={page} src={page} title="" aria-hidden tabIndex={-1} scrolling="no" />}
    </div>
  );
}
