import { staticConfig } from '../../config/staticConfig.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import './serviceStatusIndicator.css';

/** A small mark, whose word is only heard. */
export function ServiceStatusIndicator({ status }: { status?: string }) {
  const { ACTIVE, ERROR } = staticConfig.generalStatic.SERVICE_STATUS;
  const look = status === ACTIVE ? 'active' : status === ERROR ? 'error' : 'inactive';
  const word = coreLocalise(status === ACTIVE ? 'ActiveTag' : 'InactiveTag');
  return <span className={`state_indicator ${look}`} role="img" aria-label={word} />;
}
