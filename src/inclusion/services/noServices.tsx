import { staticConfig } from '../../config/staticConfig.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Link } from '../../ui/link.tsx';
import { NoticePage } from '../../ui/pages/noticePage.tsx';
import { SvgIcon } from '../../ui/svgIcon.tsx';

/** In the place of an empty list of services. */
export const NoServices = () => (
  <NoticePage
    picture={<SvgIcon iconName={staticConfig.generalStatic.System.Addin} />}
    title={coreLocalise('NoServicesTag')}
    text={coreLocalise('NoServicesTextTag')}
  >
    <Link to="/home" className="button_square positive">
      {coreLocalise('ToHomeTag')}
    </Link>
  </NoticePage>
);
