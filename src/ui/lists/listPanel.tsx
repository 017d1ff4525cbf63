/*
 * Shows a header and one row for each text, with a delete button in every row. The panel keeps no
 * list of its own: a tap only tells the owner through deleteClick, and the row goes when the owner
 * passes new items.
 */
import { Component } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { MainContentWithSides } from '../pages/pageElements.tsx';
import { SvgIcon } from '../svgIcon.tsx';
import { ListItemMain } from './listItems.tsx';
import { SectionHeaderSmall } from './sectionHeaders.tsx';

export interface ListPanelProps {
  headerName?: string;
  items?: string[];
  deleteClick?: (item: string) => void;
  deleteClassName?: string;
}

/** Texts that can be deleted. */
export class ListPanel extends Component<ListPanelProps> {
  override render() {
    // Missing items count as an empty list, which shows a note instead of rows. The position is
    // part of each key because texts may repeat: two rows "a" get "a 0" and "a 1".
    const { headerName, items = [], deleteClick, deleteClassName } = this.props;
    return (
      <>
        <SectionHeaderSmall>{headerName}</SectionHeaderSmall>
        {items.length === 0 && <ListItemMain>{coreLocalise('NoItemsTag')}</ListItemMain>}
        {items.map((item, position) => (
          <ListPanelItem
            key={`${item} ${position}`}
            text={item}
            deleteClick={deleteClick}
            deleteClassName={deleteClassName}
          />
        ))}
      </>
    );
  }
}

interface ListPanelItemProps extends Pick<ListPanelProps, 'deleteClick' | 'deleteClassName'> {
  text: string;
}

/**
 * A deleteClassName replaces the button's default classes instead of adding to them; an empty one
 * counts as none.
 */
function ListPanelItem({ text, deleteClick, deleteClassName }: ListPanelItemProps) {
  return (
    <MainContentWithSides
      className="list_item single_line"
      action={
        <button
          type="button"
          className={deleteClassName || 'button_icon trigger'}
          onClick={() => deleteClick?.(text)}
        >
          <SvgIcon iconName={staticConfig.generalStatic.System.Delete} altText="SvgAlt_ButtonDelete" />
        </button>
      }
    >
      {text}
    </MainContentWithSides>
  );
}
