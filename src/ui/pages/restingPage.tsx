import { Activity, Component, createContext, type ReactNode } from 'react';
import { leavePlace, returnToPlace } from './formerPlace.ts';
import { isInUse } from './pageUse.ts';
import { QuietMoment } from './quietMoment.tsx';

/** A component whose unmount hook was called, though the page around it only rests. */
interface RestingPart {
  /** Ends what it has begun, such as a request, if it doesn't come back. */
  end: () => void;
  isBack: boolean;
}

/** Where the components of a page register that goes to rest in this very moment. */
let restingParts: RestingPart[] | undefined;
/** Set while an outer page comes back around another one that still rests. */
let isInnerResting = false;

/**
 * For an unmount hook. Tells whether the component only rests with its page: then `end` is called later, if the page
 * comes back without the component, or not at all.
 */
export function isToRest(component: Component<any, any>, end: () => void): boolean {
  if (!restingParts) return false;
  const part = { end, isBack: false };
  restingParts.push(part);
  // Here and not in the component: one of a plug-in may have a mount hook that doesn't call its base's.
  const { componentDidMount } = component;
  component.componentDidMount = () => {
    part.isBack = true;
    component.componentDidMount = componentDidMount;
    component.componentDidMount?.();
  };
  return true;
}

/** For an unmount hook: ends the component's work now or, if it only rests, when it turns out not to come back. */
export function whenGone(component: Component<any, any>, end: () => void): void {
  if (!isToRest(component, end)) end();
}

/** Counts the rests of the pages around a component: the key of what begins anew with each return. */
export const Rests = createContext(0);

interface RestingPageProps {
  path: string;
  /** Shown in place of the page, which rests meanwhile. */
  instead?: ReactNode;
  /** A new number lets the page rest and come back at once, so that its mount hooks run again. */
  round?: number;
  /** A plug-in has asked for this rest, and waits for an answer meanwhile: what it draws must be there to show it. */
  isForPlugin?: boolean;
  children?: ReactNode;
}

/** The round for which the page was last shown. */
type State = Pick<RestingPageProps, 'round'>;

/**
 * Around a page: what takes its place for a while doesn't end it. Its hooks are called as if it went and came again, its
 * state and its requests go on.
 *
 * This leans on the order in which React calls hooks. When the page goes to rest: `getSnapshotBeforeUpdate` here, the
 * unmount hooks of all components in the page, `componentDidUpdate` here. When it comes back: their mount hooks, then
 * `componentDidUpdate` here. A component that is removed while the page rests gets no further call.
 */
export class RestingPage extends Component<RestingPageProps, State> {
  static override contextType = Rests;
  declare context: number;
  override state: State = { round: this.props.round };
  /** As it was drawn last, which it stays while it rests. Nothing until it is first shown. */
  #page: ReactNode;
  #hasRested = false;
  #rests = 0;
  #parts: RestingPart[] = [];
  #position = 0;
  #focused: Element | null = null;

  #isResting({ instead, round } = this.props, state = this.state): boolean {
    return Boolean(instead) || round !== state.round;
  }

  /** Also when an outer page comes back, with this one in it. */
  override componentDidMount(): void {
    if (this.#page && this.#isResting()) isInnerResting = true;
    this.#endMoment();
  }

  /** Ends the rest that a new round has begun, before the screen is drawn. */
  #endMoment(): void {
    const { instead, round } = this.props;
    if (!instead && round !== this.state.round) this.setState({ round });
  }

  /** The last hook before React hides the page: its scroll position and focus can still be read. */
  override getSnapshotBeforeUpdate(props: RestingPageProps, state: State): null {
    if (this.#isResting() && !this.#isResting(props, state)) {
      this.#hasRested = true;
      // Somebody may be looking up in another app what a dialog or a field there asks for.
      const isAsking = document.querySelector('dialog.keeps_owner') !== null || isInUse();
      if (!this.props.isForPlugin && !isAsking) this.#rests += 1;
      this.#position = leavePlace(props.path);
      this.#focused = document.activeElement;
      restingParts = this.#parts;
    }
    return null;
  }

  override componentDidUpdate(props: RestingPageProps, state: State): void {
    restingParts = undefined;
    const { path } = this.props;
    this.#endMoment();
    if (this.#isResting() || !this.#isResting(props, state)) return;
    this.#endGoneParts();
    returnToPlace(path, this.#position);
    this.#returnFocus();
  }

  /** Those in an inner page that still rests are missing, too, but not gone: the next rest decides. */
  #endGoneParts(): void {
    const missing = this.#parts.filter(({ isBack }) => !isBack);
    this.#parts = isInnerResting ? missing : [];
    if (!isInnerResting) for (const { end } of missing) end();
    isInnerResting = false;
  }

  /** Not into a text field: the phone's keyboard would jump up. */
  #returnFocus(): void {
    const focused = this.#focused;
    this.#focused = null;
    if (document.activeElement !== document.body || focused?.matches(':read-write')) return;
    (focused as HTMLElement | null)?.focus({ preventScroll: true });
  }

  override componentWillUnmount(): void {
    // An outer page may only rest, too, such as the whole shell while the central unit restarts.
    whenGone(this, () => {
      for (const { end, isBack } of this.#parts) if (!isBack) end();
    });
  }

  override render() {
    const { instead, children } = this.props;
    const isResting = this.#isResting();
    if (!isResting) this.#page = <Rests value={this.context + this.#rests}>{children}</Rests>;
    return (
      <>
        {!isResting && this.#hasRested && <QuietMoment />}
        {this.#page && <Activity mode={isResting ? 'hidden' : 'visible'}>{this.#page}</Activity>}
        {instead && <div className="instead_of_page">{instead}</div>}
      </>
    );
  }
}
