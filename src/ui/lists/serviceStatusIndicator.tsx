import { staticConfig } from '../../config/staticConfig.ts';
import './serviceStatusIndicator.css';

/** A small mark without text: the row beside it says what it is about. */
export function ServiceStatusIndicator({ status }: { status?: string }) {
  const { ACTIVE, ERROR } = staticConfig.generalStatic.SERVICE_STATUS;
  const look = status === ACTIVE ? 'active' : status === ERROR ? 'error' : 'inactive';
  return <span className={`state_indicator ${look}`} />;
}
