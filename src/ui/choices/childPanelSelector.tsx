import { PanelSelector, type PanelSelectorProps } from './panelSelector.tsx';

type GetChild = NonNullable<PanelSelectorProps['getChild']>;

const childOfParent: GetChild = (items, parentId, childId) =>
  items.find(({ id }) => id === parentId)?.children?.find(({ id }) => id === childId);

const childOfAnyParent: GetChild = (items, _parentId, childId) =>
  items
    .toReversed()
    .flatMap(({ children = [] }) => children)
    .find(({ id }) => id === childId);

export interface ChildPanelSelectorProps extends PanelSelectorProps {
  /** The selected parent is a stand-in: the child may be any parent's. */
  isVirtualParent?: boolean;
}

/** Finds the chosen child itself. */
export function ChildPanelSelector({ isVirtualParent, ...props }: ChildPanelSelectorProps) {
  return <PanelSelector {...props} getChild={isVirtualParent ? childOfAnyParent : childOfParent} />;
}
