import { groupBy } from 'es-toolkit';
import { Component } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { SelectionPanel } from '../choices/selectionPanel.tsx';

export interface CountryCodeProps {
  /** Calling code, digits without "+". */
  code?: string;
  onChange?: (change: { code: string | undefined }) => void;
}

function homeCode(): string {
  const home = staticConfig.constants.country.toUpperCase();
  return staticConfig.countryCodes.find(({ CountryCode }) => CountryCode === home)?.Code ?? '49';
}

/** Countries that share a code share its row: the owner hears of the code alone, and could not tell them apart. */
const codeChoices = () =>
  Object.entries(groupBy(staticConfig.countryCodes, ({ Code }) => Code)).map(([code, countries]) => ({
    id: code,
    label: `${countries.map(({ Name }) => coreLocalise(Name)).join(', ')} (+${code})`,
  }));

/** The choice of a calling code. Without a `code` it only reports the home country's, for the owner to pass back. */
export class CountryCode extends Component<CountryCodeProps> {
  override componentDidMount(): void {
    const { code, onChange } = this.props;
    if (!code) onChange?.({ code: homeCode() });
  }

  override render() {
    const { code, onChange } = this.props;
    if (!code) return null;
    const title = coreLocalise('SelectCountryCode');
    return (
      <SelectionPanel
        label="CountryCodes"
        page={{ id: '1', label: title, children: codeChoices() }}
        selected={code}
        title={title}
        hideIcons
        onChange={({ selected }) => onChange?.({ code: selected })}
      />
    );
  }
}
