import type { ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import './ruleNotice.css';

/** Says what a rule lacks. */
export const RuleNotice = ({ icon, children }: { icon?: string; children: ReactNode }) => (
  <div className="rule_notice" role="status">
    <SvgIcon iconName={icon ?? staticConfig.generalStatic.System.OverlayError} />
    {children}
  </div>
);
