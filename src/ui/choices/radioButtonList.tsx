import { Component, type ReactNode } from 'react';
import { newElementId } from '../elementId.ts';
import { SectionHeaderSmall } from '../lists/sectionHeaders.tsx';
import { SwitchRow } from './switch.tsx';
import './radioButtons.css';

export interface RadioButtonListProps<V = any> {
  title?: string;
  /** Names the group when its question stands elsewhere. */
  label?: string;
  items: { value: V; label: ReactNode; subline?: ReactNode }[];
  propertyName?: string;
  selected?: V;
  onChange?: (change: { value: V }) => void;
}

/** Keeps no state: the owner passes the new `selected`. */
export class RadioButtonList extends Component<RadioButtonListProps> {
  readonly #group = newElementId();

  override render() {
    const { title, label: name = title, items, propertyName, selected, onChange } = this.props;
    return (
      <div role="radiogroup" aria-label={name || undefined}>
        {title && <SectionHeaderSmall>{title}</SectionHeaderSmall>}
        {items.map(({ value, label, subline }, position) => (
          <SwitchRow key={`${value} ${position}`} label={label} description={subline}>
            <input
              type="radio"
              className="radio"
              id={`RadioButton_${propertyName}_${value}`}
              name={this.#group}
              checked={value === selected}
              // A tap on the chosen row reports too, and is no change.
              onClick={() => onChange?.({ value })}
              onChange={() => {}}
            />
          </SwitchRow>
        ))}
      </div>
    );
  }
}
