import { Link } from './link.tsx';
import { iconOf } from './svgButton.tsx';

/** Opens another page from a header. Keys are those of `SvgButton`. */
export const IconLink = ({ icon, to }: { icon: string; to: string }) => (
  <Link to={to} className="button_icon">
    {iconOf(icon)}
  </Link>
);
