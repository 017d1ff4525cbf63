import { useEffect, useState } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { idle } from '../data/transport/promiseUtils.ts';

/** A picture that moves, above the categories: an evening at home. It knows nothing of the weather. */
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
