import { staticConfig } from '../config/staticConfig.ts';
import { Button } from '../ui/button.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';

interface MoreButtonProps {
  icon: keyof typeof staticConfig.icons;
  onClick: () => void;
  children: string;
}

/** The last row of a list in a category: the way to more of the same. */
export const MoreButton = ({ icon, onClick, children }: MoreButtonProps) => (
  <Button look="secondary" className="category_more" onClick={onClick}>
    <SvgIcon iconName={staticConfig.icons[icon]} />
    {children}
  </Button>
);
