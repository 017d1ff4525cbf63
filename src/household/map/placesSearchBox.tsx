/*
 * Keeps its own copy of the address while somebody types, and asks for suggestions once the typing
 * pauses. A change goes through #type, which puts off the request; the answer fills the list, and
 * a click or Enter passes the chosen text to handleSelect. A new text, a choice or the loss of
 * focus first cancels what is still pending, so that a late answer does not open a list for a text
 * that is gone. The parent hears of typing and of choices through separate handlers.
 */
import { type KeyboardEvent, type ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { classes } from '../../ui/classes.ts';
import { newElementId } from '../../ui/elementId.ts';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { suggestPlaces } from './geocoding.ts';

/** After the last key. */
const PATIENCE = 300;

export interface PlacesSearchBoxProps {
  address: string;
  placeholder?: string;
  handleChange?: (text: string) => void;
  handleSelect?: (text: string) => void;
}

interface State {
  address: string;
  suggestions: string[];
  /** The position of the suggestion that the arrow keys have reached; -1 is the field itself. */
  active: number;
}

/**
 * Marks the first place where the typed text occurs, whatever its case: "WEG" in "Lindenweg 7" is
 * found at 6, so 6 up to 9 is marked. An empty text would be found at 0 and give an empty mark,
 * hence the early return.
 */
function withMatch(description: string, typed: string): ReactNode {
  const start = description.toLowerCase().indexOf(typed.toLowerCase());
  if (!typed || start < 0) return description;
  const end = start + typed.length;
  return (
    <>
      {description.slice(0, start)}
      <mark>{description.slice(start, end)}</mark>
      {description.slice(end)}
    </>
  );
}

/** A field for an address, with suggestions while somebody types. */
export class PlacesSearchBox extends PromiseTrackingPage<PlacesSearchBoxProps, State> {
  readonly #id = newElementId();

  constructor(props: PlacesSearchBoxProps) {
    super(props);
    this.state = { address: props.address, suggestions: [], active: -1 };
  }

  override componentDidUpdate(before: PlacesSearchBoxProps): void {
    const { address } = this.props;
    // A parent that stores what handleChange told it hands the same text back; comparing with the
    // state keeps that echo from closing the list.
    if (address !== before.address && address !== this.state.address) this.#close(address);
  }

  /** Whatever is still being asked for belongs to an older text. */
  #close(address: string): void {
    this.cancelAll();
    this.setState({ address, suggestions: [], active: -1 });
  }

  #type(address: string): void {
    this.cancelAll();
    // The old list stays until the new answer comes, but no entry is active, so Enter takes the
    // typed text and not an outdated suggestion.
    this.setState({ address, active: -1 });
    this.props.handleChange?.(address);
    const text = address.trim();
    if (text) this.defer(() => void this.#suggest(text), PATIENCE);
    else this.setState({ suggestions: [] });
  }

  async #suggest(text: string): Promise<void> {
    try {
      const suggestions = await this.whileHere(suggestPlaces(text));
      this.setState({ suggestions });
    } catch {
      log.warn('There are no suggestions for an address');
      this.setState({ suggestions: [] });
    }
  }

  #select(text: string): void {
    this.#close(text);
    this.props.handleSelect?.(text);
  }

  #onKeyDown = (event: KeyboardEvent) => {
    const { address, suggestions, active } = this.state;
    const move = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (move && suggestions.length > 0) {
      // The field itself is one of the places that the arrows pass.
      const places = suggestions.length + 1;
      // With three suggestions there are four places: ArrowUp from -1 gives (0 - 1 + 4) % 4 - 1 =
      // 2, the last one, and ArrowDown from 2 gives 8 % 4 - 1 = -1, the field again.
      this.setState({ active: ((active + 1 + move + places) % places) - 1 });
    } else if (event.key === 'Escape' && suggestions.length > 0) this.#close(address);
    else if (event.key === 'Enter' && address.trim()) this.#select(suggestions[active] ?? address);
    else return;
    // Only a key that was used gets here; Escape without a list, for one, keeps its usual effect
    // outside the field.
    event.preventDefault();
    event.stopPropagation();
  };

  override render() {
    const { address, suggestions, active } = this.state;
    const { placeholder } = this.props;
    const isOpen = suggestions.length > 0;
    const listId = `${this.#id}_list`;
    return (
      <div className="places_search">
        <input
          className="input"
          type="text"
          role="combobox"
          autoComplete="off"
          enterKeyHint="search"
          aria-autocomplete="list"
          aria-label={placeholder || coreLocalise('SvgAlt_ButtonSearch')}
          aria-expanded={isOpen}
          aria-controls={listId}
          aria-activedescendant={active < 0 ? undefined : `${listId}_${active}`}
          placeholder={placeholder}
          value={address}
          onChange={({ target }) => this.#type(target.value)}
          onKeyDown={this.#onKeyDown}
          onBlur={() => this.#close(this.state.address)}
        />
        <ul id={listId} role="listbox" hidden={!isOpen}>
          {suggestions.map((description, position) => (
            <li
              key={description}
              id={`${listId}_${position}`}
              role="option"
              aria-selected={position === active}
              className={classes(position === active && 'active')}
              // The field keeps the focus, and with it the list stays until the tap is heard.
              onPointerDown={(event) => event.preventDefault()}
              onMouseDown={(event) => event.preventDefault()}
              onClick={() => this.#select(description)}
            >
              <SvgIcon iconName={staticConfig.icons.locationPin} />
              <span>{withMatch(description, address.trim())}</span>
            </li>
          ))}
        </ul>
      </div>
    );
  }
}
