/*
 * Draws the questions about the kind of home, its residents, floors and area, each beside an
 * illustration that follows the answer. A question starts from the unsaved answer, else the stored
 * one, else a default, and notes what it shows in the welcomeScreen store, where a later save
 * finds it. The three number questions differ only in their Question object: HomeSetupNumber picks
 * the start, and NumberSlider runs the slider, its label and the picture.
 */
import { createRef } from 'react';
import type { TextTag } from '../../config/laterTexts.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import type { HomeSetupAnswers } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { RadioButtonList } from '../../ui/choices/radioButtonList.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { Slider } from '../../ui/sliders/slider.tsx';
import { createIntermediate, personsInWords } from '../homeSetupDto.ts';
import { callIllustration, HomeSetupFrame, showAnimations } from './homeSetupFrame.tsx';

/** An empty answer counts as none. */
function currentAnswer<K extends keyof HomeSetupAnswers>(
  name: K,
  otherwise: NonNullable<HomeSetupAnswers[K]>,
): NonNullable<HomeSetupAnswers[K]> {
  // With `||`, the 0 or '' of a skipped question falls through as well. If the residents were
  // skipped and 3 are stored, 3 is shown; with nothing stored it is the default, 2.
  return getStore('welcomeScreen').state[name] || createIntermediate()[name] || otherwise;
}

/** What a step shows counts as its answer, unless it is what is stored: that can change meanwhile on another phone. */
function noteShown<K extends 'householdType' | Question['answer']>(
  name: K,
  value: HomeSetupAnswers[K],
): void {
  // Only undefined is untouched. With 3 stored, showing 3 writes nothing; with nothing stored,
  // showing the default 2 writes 2. After a move to 4, going back to 3 is written too, or the 4
  // would remain.
  const isUntouched = getStore('welcomeScreen').state[name] === undefined;
  if (isUntouched && createIntermediate()[name] === value) return;
  actions.updateWelcomeScreenData({ [name]: value });
}

/**
 * Any kind other than 'Appartment' gets the picture of the second function.
 */
const showKind = (kind: string) => callIllustration(kind === 'Appartment' ? 'myFunction01' : 'myFunction02');

/** A house or an apartment? */
export class HomeSetupHouse extends StoreConnectedPage<{}, { kind: string }> {
  constructor(props: {}) {
    super(props);
    // Used for both stores, because the kind shown depends on the unsaved answer and on the stored
    // one.
    const select = () => ({ kind: currentAnswer('householdType', 'House') });
    this.connect('welcomeScreen', select);
    this.connect('home', select);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // A preselected radio button reports no change by itself, so the kind on show is noted here.
    noteShown('householdType', this.state.kind);
  }

  #choose = ({ value }: { value: string }) => {
    // Written even if it equals what is stored: a tap is an answer, unlike a kind that is merely
    // shown.
    actions.updateWelcomeScreenData({ householdType: value });
    showKind(value);
  };

  override render() {
    const { kind } = this.state;
    return (
      <HomeSetupFrame
        step="house"
        text={coreLocalise('WelcomeScreenHomeSetupHouseText')}
        footnote={coreLocalise('WelcomeScreenHomeSetupHouseFootnote')}
        onAnimationReady={() => showKind(kind)}
      >
        <RadioButtonList
          propertyName="householdType"
          label={coreLocalise('WelcomeScreenHomeSetupHouseText')}
          selected={kind}
          items={[
            { value: 'House', label: coreLocalise('WelcomeScreenHouse') },
            { value: 'Appartment', label: coreLocalise('WelcomeScreenApartment') },
          ]}
          onChange={this.#choose}
        />
      </HomeSetupFrame>
    );
  }
}

/**
 * `answer` is the field in the store, `name` only what the slider uses; for the area the two
 * differ.
 */
interface Question {
  step: 'people' | 'floors' | 'size';
  answer: 'numberOfPersons' | 'numberOfFloors' | 'livingArea';
  /** What the slider calls the value. */
  name: string;
  otherwise: number;
  range: { min: number; max: number };
  stride: number;
  text: TextTag;
  footnote: TextTag;
  label: (value: number) => string;
  /** `before` is the value shown last; none when the picture is new. */
  show: (value: number, before?: number) => void;
}

/**
 * Without an earlier value the picture is treated as having grown by one. A new picture at 3 gives
 * a delta of 1 and calls myFunction02; going from 3 down to 2 gives -1 and calls myFunction07.
 */
const showCount = (value: number, before = value - 1) => showAnimations(value - before, value);

/** 20 m² are its beginning, 400 m² nearly its end. */
function showArea(area: number): void {
  // 20 gives 0, 100 gives 200 and 400 gives 950; each slider step of 10 adds 25.
  const time = 2.5 * area - 50;
  callIllustration('mStop', time);
  callIllustration('myFunction01', time);
}

interface NumberSliderProps {
  question: Question;
  start: number;
}

class NumberSlider extends PromiseTrackingPage<NumberSliderProps> {
  readonly #holder = createRef<HTMLDivElement>();
  /**
   * Made by hand because it sits inside the slider's own handle, which render() here does not
   * produce. Its text is therefore set directly.
   */
  readonly #label = document.createElement('span');
  /**
   * The value shown last, kept outside the state so that a move causes no render. The picture
   * reads it when it is ready, and so catches up with moves made while it was loading.
   */
  #last = this.props.start;

  override componentDidMount(): void {
    super.componentDidMount();
    this.#label.className = 'top_slider_label';
    this.#label.textContent = this.props.question.label(this.#last);
    // Until the label hangs in the handle, #move ignores what the slider reports.
    this.#holder.current!.querySelector('.noUi-handle')?.append(this.#label);
  }

  #move = (values: number[], handle: number) => {
    const value = Math.trunc(values[handle]!);
    // The slider tells its start before the label is in place.
    if (value === this.#last || !this.#label.isConnected) return;
    // The picture needs the previous value to know the direction, so #last is overwritten only
    // afterwards. If it were set first, the counters would see a delta of 0 and stand still.
    const { label, show } = this.props.question;
    show(value, this.#last);
    this.#label.textContent = label(value);
    this.#last = value;
  };

  override render() {
    const { step, answer, name, range, stride, text, footnote, show } = this.props.question;
    return (
      <HomeSetupFrame
        step={step}
        text={coreLocalise(text)}
        footnote={coreLocalise(footnote)}
        onAnimationReady={() => show(this.#last)}
      >
        <div className="home_setup_slider" ref={this.#holder}>
          <Slider
            sliderType="general"
            dataObjectSupplied
            dataObject={[{ name, value: this.props.start }]}
            propertyName={name}
            displayName={text}
            range={range}
            step={stride}
            hideValue
            // It also reports the start: a save without any touch stores what the screen shows.
            onChange={({ value }) => noteShown(answer, value)}
            onUpdate={this.#move}
          />
        </div>
      </HomeSetupFrame>
    );
  }
}

/** A question that is answered by a number. */
class HomeSetupNumber extends StoreConnectedPage<{ question: Question }, { start: number }> {
  constructor(props: { question: Question }) {
    super(props);
    const { answer, otherwise } = props.question;
    this.state = { start: currentAnswer(answer, otherwise) };
    // A change of the stored home moves the slider only while the question is untouched. The
    // welcomeScreen store is not observed, so the user's own moves leave `start` alone.
    this.observe('home', () => {
      const isUntouched = getStore('welcomeScreen').state[answer] === undefined;
      if (isUntouched) this.setState({ start: currentAnswer(answer, otherwise) });
    });
  }

  override render() {
    const { start } = this.state;
    // The label and #last are set up only once per slider, so a new start needs a new one; the key
    // brings that about.
    return <NumberSlider key={start} start={start} question={this.props.question} />;
  }
}

/**
 * The counter pictures know the values 1 to 5 only: growth to 2 to 5 calls functions 1 to 4, a
 * fall to 4 to 1 calls 5 to 8.
 */
const upToFive = { range: { min: 1, max: 5 }, stride: 1, show: showCount };

const people: Question = {
  ...upToFive,
  step: 'people',
  answer: 'numberOfPersons',
  name: 'numberOfPersons',
  otherwise: 2,
  text: 'WelcomeScreenHomeSetupPeopleText',
  footnote: 'WelcomeScreenHomeSetupPeopleFootnote',
  label: personsInWords,
};
const floors: Question = {
  ...upToFive,
  step: 'floors',
  answer: 'numberOfFloors',
  name: 'numberOfFloors',
  otherwise: 1,
  text: 'WelcomeScreenHomeSetupFloorsText',
  footnote: 'WelcomeScreenHomeSetupFloorsFootnote',
  label: String,
};
/**
 * Has its own range and picture, as showCount would ask for functions beyond those of a counter.
 */
const size: Question = {
  step: 'size',
  answer: 'livingArea',
  name: 'squareMeters',
  otherwise: 100,
  range: { min: 20, max: 400 },
  stride: 10,
  text: 'WelcomeScreenHomeSetupSizeText',
  footnote: 'WelcomeScreenHomeSetupSizeFootnote',
  label: String,
  show: showArea,
};

/**
 * Takes no props, so that the settings and the first questions can both use it as the body of a
 * step.
 */
export const HomeSetupPeople = () => <HomeSetupNumber question={people} />;
export const HomeSetupFloors = () => <HomeSetupNumber question={floors} />;
export const HomeSetupSize = () => <HomeSetupNumber question={size} />;
