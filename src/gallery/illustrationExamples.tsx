/*
 * Collects the addresses of all HTML illustrations and makes one gallery example of each, filed
 * under its file name. An example loads its address in a frame. Once that has loaded, the code
 * reads the look and the callable functions from the page inside and draws a button for each
 * function. This reaches into the frame's document and window, so the pages must come from the
 * same origin as the gallery.
 */
import { useRef, useState } from 'react';
import { homeSetupPages, illustrations } from '../config/illustrations.ts';
import type { Examples } from './example.tsx';

/** No screen is told to show them. */
const others = [
  'images/GR_ORX_FTU_Animations/ani_FTU2_Registering/ani_FTU2_Registering.html',
  'images/svg_single/weather/GR_ORX_WEATHER_0_Katze/GR_ORX_WEATHER_0b_Katze_New.html',
  'images/svg_single/weather/GR_ORX_WEATHER_0b_OnlyTemperature/GR_ORX_WEATHER_0b_OnlyTemperature.html',
];
/**
 * A value may be one address or a list of them, so the lists are flattened by one level. Whatever
 * is no address of an HTML page drops out.
 */
const configured = Object.values(illustrations)
  .flat()
  .filter((address) => typeof address === 'string' && address.endsWith('.html')) as string[];
/**
 * The set drops an address that is named more than once.
 */
const pages = [...new Set([...Object.values(homeSetupPages), ...configured, ...others])];

/**
 * For "images/a/sun.html" this gives "sun".
 */
const nameOf = (address: string) => address.split('/').at(-1)!.replace('.html', '');

/** As a phone shows it, with a button for each function by which a screen moves the picture on. */
function Illustration({ address }: { address: string }) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [functions, setFunctions] = useState<string[]>([]);
  const [stage, setStage] = useState('landscape');
  // Kept in a ref, as a change of it need not redraw anything. All buttons of one picture share
  // it.
  const time = useRef(0);
  const show = () => frame.current!.contentWindow as unknown as Record<string, (time: number) => void>;
  return (
    <>
      <iframe
        ref={frame}
        className={`gallery_illustration ${stage}`}
        src={address}
        title={nameOf(address)}
        loading="lazy"
        onLoad={({ currentTarget }) => {
          // A page whose body has no class counts as landscape.
          setStage(currentTarget.contentDocument!.body.classList[0] ?? 'landscape');
          // Functions declared at the top level of a classic script become enumerable properties
          // of its window, which is why the keys list them.
          setFunctions(Object.keys(show()).filter((name) => name.startsWith('myFunction')));
        }}
      />
      <div className="gallery_choices">
        {functions.map((name) => (
          <button
            type="button"
            key={name}
            onClick={() => {
              // The clicks hand over 250, 500, 750, 1000, 0 and then 250 again.
              time.current = (time.current + 250) % 1250;
              show()[name]!(time.current);
            }}
          >
            {name}
          </button>
        ))}
      </div>
    </>
  );
}

/**
 * The names are the keys: of two addresses with the same file name the later one would win.
 */
export const illustrationExamples: Examples = Object.fromEntries(
  pages.map((address) => [nameOf(address), () => <Illustration address={address} />]),
);
