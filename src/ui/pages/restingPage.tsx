import { Activity, Component, type ReactNode } from 'react';
import { leavePlace, returnToPlace } from './formerPlace.ts';

/** Ends the work of a page that is gone for good. */
type Ending = () => void;

/** Of the page that goes to rest in this very moment. */
let resting: Ending[] | undefined;

/** Whether who unmounts now only rests; then the ending is called if he never comes back. */
export function isToRest(end: Ending): boolean {
  resting?.push(end);
  return resting !== undefined;
}

/** For an unmount hook: the ending is called now or, if the component only rests, when it never comes back. */
export function whenGone(end: Ending): void {
  if (!isToRest(end)) end();
}

interface RestingPageProps {
  path: string;
  /** Takes the place of the page for a while. */
  instead?: ReactNode;
  /** A new number lets the page rest for a moment, though nothing takes its place. */
  round?: number;
  children?: ReactNode;
}

/** The round that was shown last. */
type State = Pick<RestingPageProps, 'round'>;

/**
 * Around a page: what takes its place for a while doesn't end it. Its hooks are called as if it went and came again, its
 * state and its requests go on.
 */
export class RestingPage extends Component<RestingPageProps, State> {
  override state: State = { round: this.props.round };
  /** As it was drawn last: what changes meanwhile is not for it. Nothing before it was first shown. */
  #page: ReactNode;
  #endings: Ending[] = [];
  #position = 0;
  #focused: Element | null = null;

  #isResting({ instead, round } = this.props, state = this.state): boolean {
    return Boolean(instead) || round !== state.round;
  }

  /** In place of the update, when what is around it has rested at the same time. */
  override componentDidMount(): void {
    this.#endMoment();
  }

  /** The rest of a moment ends before anybody sees it. */
  #endMoment(): void {
    const { instead, round } = this.props;
    if (!instead && round !== this.state.round) this.setState({ round });
  }

  /** The last moment at which the page is still there. */
  override getSnapshotBeforeUpdate(props: RestingPageProps, state: State): null {
    if (this.#isResting() && !this.#isResting(props, state)) {
      this.#position = leavePlace(props.path);
      this.#focused = document.activeElement;
      resting = this.#endings;
    }
    return null;
  }

  override componentDidUpdate(props: RestingPageProps, state: State): void {
    resting = undefined;
    const { path } = this.props;
    this.#endMoment();
    if (this.#isResting() || !this.#isResting(props, state)) return;
    this.#endings = [];
    returnToPlace(path, this.#position);
    this.#returnFocus();
  }

  /** Not into a text field: the phone's keyboard would jump up. */
  #returnFocus(): void {
    const focused = this.#focused;
    this.#focused = null;
    if (document.activeElement !== document.body || focused?.matches(':read-write')) return;
    (focused as HTMLElement | null)?.focus({ preventScroll: true });
  }

  override componentWillUnmount(): void {
    // What is around it may go to rest as well, such as the whole shell while the central unit restarts.
    whenGone(() => {
      for (const end of this.#endings) end();
    });
  }

  override render() {
    const { instead, children } = this.props;
    const isResting = this.#isResting();
    if (!isResting) this.#page = children;
    return (
      <>
        {this.#page && <Activity mode={isResting ? 'hidden' : 'visible'}>{this.#page}</Activity>}
        {instead && <div className="instead_of_page">{instead}</div>}
      </>
    );
  }
}
