/*
 * Tests in a real document how pages behave inside `RestingPage`, which puts its children to rest
 * while `instead` holds something to show. `draw` gives a function that draws anew, and `drawPage`
 * one that takes whether the page rests; `clearDrawing` takes everything away, which ends even a
 * resting page. The tests cover what goes on, stops or starts again across a rest: requests,
 * timers, failure notices, followed values and the focus. Real timers run here, so results are
 * polled for or given a short wait.
 */
import { useState } from 'react';
import { flushSync } from 'react-dom';
import { afterEach, expect, test, vi } from 'vitest';
import { errorCodes } from '../../config/errorCodes.ts';
import { listenTo } from '../../data/stores/actionSet.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { clearDrawing, draw, drawPage } from '../../gallery/draw.tsx';
import { KitModal } from '../dialogs/kitModal.tsx';
import { PageTitle } from './pageTitle.tsx';
import { PromiseTrackingPage } from './promiseTrackingPage.ts';
import { RestingPage } from './restingPage.tsx';

afterEach(clearDrawing);

test('what a resting page has begun goes on; it ends when the page never comes back', async () => {
  const saved = vi.fn();
  const asked = vi.fn();
  let answer!: () => void;
  class Page extends PromiseTrackingPage {
    override componentDidMount(): void {
      // Runs at each mounting, so the timer that ended with the rest starts again when the page is
      // back.
      this.repeat(asked, 10);
    }
    save(): void {
      // Each save replaces `answer`, so a later call settles the latest request only.
      this.watch(new Promise<void>((resolve) => (answer = resolve))).then(saved, () => {});
    }
    override render() {
      return <button type="button" onClick={() => this.save()} />;
    }
  }
  const page = (isAway?: boolean) => (
    <RestingPage path="/page" instead={isAway && <p>away</p>}>
      <Page />
    </RestingPage>
  );
  const redraw = draw(page());
  const save = () => document.querySelector('button')!.click();

  save();
  redraw(page(true));
  // Forgets the calls from before the rest, so that the next check sees only those made during it.
  asked.mockClear();
  answer();
  await expect.poll(() => saved).toHaveBeenCalledOnce();
  expect(asked).not.toHaveBeenCalled();
  redraw(page());
  await expect.poll(() => asked).toHaveBeenCalled();

  save();
  redraw(page(true));
  // The page is taken away while it rests, so it never comes back, and its second request is
  // cancelled before the answer.
  clearDrawing();
  answer();
  // Gives a callback that should not come the time to show itself.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(saved).toHaveBeenCalledOnce();
});

const { controllerOffline, entityNotFound } = errorCodes;
type Rest = ReturnType<typeof drawPage>;
const goOn = () => {};

// Each row names the case, what happens before the failure, what happens after it, the notice
// expected, if any, and the error code, which is 1 unless given.
test.each<[string, (rest: Rest) => void, (rest: Rest) => void, string?, number?]>([
  ['while the page is there', goOn, clearDrawing],
  ['after it has gone', clearDrawing, goOn, 'ChangeNotMade'],
  ['during a rest', (rest) => rest(true), (rest) => rest(false)],
  ['during a rest without an end', (rest) => rest(true), clearDrawing, 'ChangeNotMade'],
  ['after a sign-out', () => (clearDrawing(), Credentials.setCredentials()), goOn],
  [
    'as a rest without an end begins',
    (rest) => void setTimeout(() => rest(true)),
    clearDrawing,
    'ChangeNotMade',
  ],
  ['since the unit is offline', clearDrawing, goOn, 'ChangeNotMade', controllerOffline],
  ['since there is nothing left to change', clearDrawing, goOn, undefined, entityNotFound],
])('a notice tells what the page can no longer tell: a change fails %s', async (...row) => {
  const [, before, after, notice, errorcode = 1] = row;
  const told = vi.fn();
  const stopListening = listenTo({ onNewTakeOver: told }, actions);
  const answer = Promise.withResolvers<never>();
  class Form extends PromiseTrackingPage<{}, { pending: boolean; hasFailed: boolean }> {
    override state = { pending: false, hasFailed: false };
    override componentDidMount(): void {
      super.componentDidMount();
      // The hook runs again after a rest. Without this condition the form would then start a
      // second attempt.
      if (!this.hasRested) void this.attempt(() => answer.promise, 'Not saved');
    }
    override render() {
      return this.state.hasFailed && <p>Failed</p>;
    }
  }
  const rest = drawPage(<Form />);
  before(rest);
  // Where the rest begins by a timer, this failure comes first; `tellIfLeft` waits a moment before
  // it looks for a rest, and so finds that one.
  answer.reject({ errorcode });
  const settled = () => new Promise((resolve) => setTimeout(resolve, 20));
  await settled();
  // Only a page that was gone before the failure has its notice by now. During a rest it is held
  // back until the rest ends, since the page may return and show the failure itself.
  expect(told).toHaveBeenCalledTimes(before === clearDrawing && notice ? 1 : 0);
  after(rest);
  await settled();
  expect(told.mock.calls).toEqual(notice ? [[notice]] : []);
  stopListening();
});

test('a page that follows a value hears of each change once, also of one during a rest', () => {
  const heard = vi.fn();
  class Page extends PromiseTrackingPage<{ day: string }> {
    constructor(props: { day: string }) {
      super(props);
      // The function is not run here but at each mounting and update, so it reads the props of
      // that moment.
      this.follow(() => this.props.day, heard);
    }
    override render() {
      return null;
    }
  }
  const page = (day: string, isAway?: boolean) => (
    <RestingPage path="/page" instead={isAway && <p>away</p>}>
      <Page day={day} />
    </RestingPage>
  );
  const redraw = draw(page('Monday'));
  redraw(page('Monday'));
  redraw(page('Monday', true));
  redraw(page('Monday'));
  redraw(page('Tuesday'));
  redraw(page('Wednesday', true));
  redraw(page('Wednesday'));
  // The repeated Monday is silent, both on a redraw and after a rest. Wednesday arrives together
  // with a rest and is heard once, with Tuesday as the value before.
  expect(heard.mock.calls).toEqual([
    ['Monday', undefined],
    ['Tuesday', 'Monday'],
    ['Wednesday', 'Tuesday'],
  ]);
});

test('a part that goes while its page rests ends with the rest, all others go on', async () => {
  const answered: string[] = [];
  const answers: (() => void)[] = [];
  class Part extends PromiseTrackingPage<{ name: string }> {
    // As that of a plug-in, which doesn't call its base's.
    override componentDidMount(): void {
      // A part that comes back still has its request; another one would add a second answer for
      // it.
      if (this.hasRested) return;
      const request = new Promise<void>((resolve) => answers.push(resolve));
      this.watch(request).then(
        () => answered.push(this.props.name),
        () => {},
      );
    }
    override render() {
      return null;
    }
  }
  let remove!: (isGone: boolean) => void;
  const Page = () => {
    const [isGone, setGone] = useState(false);
    // Hands the setter out, so that the test can remove the part while the page is hidden.
    remove = setGone;
    return (
      <>
        {!isGone && <Part name="removed" />}
        <Part name="kept" />
      </>
    );
  };
  const rest = drawPage(<Page />);
  rest(true);
  remove(true);
  // React works off what is hidden when it has nothing else to do.
  await new Promise((resolve) => setTimeout(resolve, 50));
  rest(false);
  // Answers both requests. That of the removed part was cancelled when it went, so its name is not
  // noted.
  for (const answer of answers) answer();
  await expect.poll(() => answered).toEqual(['kept']);
});

// Each row gives the end of the title, the element that has the focus before the rest, and the one
// expected to have it afterwards.
test.each([
  ['back on a button', 'button', 'button'],
  ['not back in a text field, whose keyboard would jump up', 'input', 'h1'],
])('after a rest the focus is %s', async (_what, before, after) => {
  const page = (isAway?: boolean) => (
    <RestingPage path="/page" instead={isAway && <KitModal show>away</KitModal>}>
      <PageTitle>Page</PageTitle>
      <button type="button" />
      <input />
    </RestingPage>
  );
  const redraw = draw(page());
  document.querySelector<HTMLElement>(before)!.focus();
  redraw(page(true));
  // Makes sure that the focus has left the page; otherwise the row with the button could pass
  // without anything being given back.
  expect(document.activeElement?.localName).toBe('dialog');
  redraw(page());
  await expect.poll(() => document.activeElement?.localName).toBe(after);
});

test('a page that rests while all around it goes to rest comes back whole', () => {
  let isThere!: () => boolean;
  class Page extends PromiseTrackingPage {
    override componentDidMount(): void {
      // `mounted` stays true during a rest and turns false only when the page ends, so this tells
      // whether a rest was mistaken for an end.
      isThere = () => this.componentIsMounted();
    }
    override render() {
      return <p>page</p>;
    }
  }
  let rest!: (isAway: boolean) => void;
  const Inner = () => {
    const [isAway, setAway] = useState(false);
    rest = setAway;
    return (
      <RestingPage path="/page" instead={isAway && <p>away</p>}>
        <Page />
      </RestingPage>
    );
  };
  // Two resting places, one within the other: the outer one puts the inner one to rest along with
  // its page.
  const shell = (isAway?: boolean) => (
    <RestingPage path="/page" instead={isAway && <p>all away</p>}>
      <Inner />
    </RestingPage>
  );
  const redraw = draw(shell());
  // Drawn at once, so that the inner rest has begun before the outer one does.
  flushSync(() => rest(true));
  redraw(shell(true));
  redraw(shell());
  flushSync(() => rest(false));
  expect(isThere()).toBe(true);

  // Both in the same moment, and the outer one is back first.
  flushSync(() => {
    rest(true);
    redraw(shell(true));
  });
  // The outer one is back while the inner one still rests, so the page is hidden but must not have
  // ended.
  redraw(shell());
  expect(isThere()).toBe(true);
  flushSync(() => rest(false));
  expect(isThere()).toBe(true);
  clearDrawing();
  // Shows that the page does end when all is taken away, so the checks above can't pass merely
  // because it never would.
  expect(isThere()).toBe(false);
});
