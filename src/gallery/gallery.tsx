// The examples of the home need the whole app below its screens.
import '../shell/contentPolicy.ts';
import '../shell/startupEventHooks.ts';
import '../shell/startupWiring.ts';
import '../config/laterTexts.ts';
import { useEffect, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { getStore } from '../data/stores/storeRegistry.ts';
import { languageService } from '../text/languageService.ts';
import { chartExamples } from './chartExamples.tsx';
import { choiceExamples } from './choiceExamples.tsx';
import { headerExamples, iconExamples, listExamples, progressExamples } from './elementExamples.tsx';
import type { Examples } from './example.tsx';
import { registerExampleStores } from './exampleStores.ts';
import { enterHome, homeExamples } from './homeExamples.tsx';
import { illustrationExamples } from './illustrationExamples.tsx';
import { inputExamples } from './inputExamples.tsx';
import { modalExamples, overlayExamples } from './modalExamples.tsx';
import { sliderExamples } from './sliderExamples.tsx';
import { switchExamples } from './switchExamples.tsx';
import './gallery.css';

/**
 * The keys become the headings, and their order here is the order on the page.
 */
const sections: Record<string, Examples> = {
  Switches: switchExamples,
  Sliders: sliderExamples,
  'Real devices': homeExamples,
  Inputs: inputExamples,
  Choices: choiceExamples,
  Charts: chartExamples,
  Lists: listExamples,
  Headers: headerExamples,
  Progress: progressExamples,
  Dialogs: modalExamples,
  Overlays: overlayExamples,
  Icons: iconExamples,
  Illustrations: illustrationExamples,
};

/**
 * The values are those of the CSS property `color-scheme`; naming both lets the browser follow the
 * system's setting.
 */
const schemes = { 'As the phone': 'light dark', Light: 'light', Dark: 'dark' };

/** Every shared component in its states, in both schemes and all languages: one look shows what is off. */
function Gallery() {
  const [scheme, setScheme] = useState('light dark');
  const [language, setLanguage] = useState(languageService.getCurrentLanguage());
  // Set on the root element, so the whole document takes the scheme, not just the gallery's own
  // part.
  useEffect(() => document.documentElement.style.setProperty('color-scheme', scheme), [scheme]);
  return (
    <main className="gallery">
      <div className="gallery_choices">
        {Object.entries(schemes).map(([name, value]) => (
          <button type="button" key={value} aria-pressed={value === scheme} onClick={() => setScheme(value)}>
            {name}
          </button>
        ))}
        {languageService.languages.map(({ Code, Name }) => (
          <button
            type="button"
            key={Code}
            aria-pressed={Code === language}
            onClick={() => {
              // Both calls are needed. The service holds the language that texts are read in; the
              // state changes the key of each section, so React mounts the examples anew and no
              // text of the former language stays. Choices made inside the examples start over
              // with it.
              languageService.setLanguage(Code);
              setLanguage(Code);
            }}
          >
            {Name}
          </button>
        ))}
      </div>
      {Object.entries(sections).map(([title, examples]) => (
        <section key={`${title} ${language}`}>
          <h2>{title}</h2>
          <div className="gallery_examples">
            {Object.entries(examples).map(([name, Example]) => (
              <article key={name} data-example={name}>
                <h3>{name}</h3>
                <Example />
              </article>
            ))}
          </div>
        </section>
      ))}
    </main>
  );
}

// The home's broken devices, and the invented one beside them.
const homeErrors = getStore('error');
/**
 * Takes the name 'error' as well, which is why the home's own store is fetched before this line.
 */
const errors = registerExampleStores();
/**
 * Kept from the start, before any update from the home is mixed in.
 */
const invented = errors.state.data;
// The invented entries are spread last and so win. An update of { lamp: true } becomes { lamp:
// true, 'broken-device': true, 'healthy-device': false }; without the merge, it would wipe out the
// broken example.
homeErrors.subscribe(({ data }) => errors.setState({ data: { ...data, ...invented } }));
// Comes after the subscription, so that errors reported once the home is entered are passed on
// too.
enterHome();
createRoot(document.getElementById('gallery')!).render(<Gallery />);
