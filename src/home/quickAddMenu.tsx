/*
 * Shows a dialog with links for adding a device or a scenario and, for an owner, a service. The
 * entries are plain data that the body turns into rows, and closing is left to the caller through
 * onClose.
 */
import type { TextTag } from '../config/laterTexts.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { getSmartCodesServicesLink } from '../data/domain/servicesLink.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { KitModal } from '../ui/dialogs/kitModal.tsx';
import { ListItemLink } from '../ui/lists/listItems.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';

interface QuickAddMenuProps {
  owner: boolean;
  onClose: () => void;
}

const { System } = staticConfig.generalStatic;

/** What can be added to the home. */
export function QuickAddMenu({ owner, onClose }: QuickAddMenuProps) {
  // Made anew on each render, so the push below cannot pile up entries. The link is also the React
  // key of its row, so no two entries may share one.
  const entries: { icon: string; title: TextTag; link: string }[] = [
    { icon: System.AddDevice, title: 'AddNewDeviceTag', link: '/addDevice' },
    { icon: System.Scenario, title: 'AddNewScenarioTag', link: '/addScenario' },
  ];
  // Comes last, so the first two rows stand in the same place for everybody.
  if (owner)
    entries.push({ icon: System.Addin, title: 'AddNewServiceTag', link: getSmartCodesServicesLink() });
  return (
    <KitModal show onHide={onClose} className="quick_add">
      <KitModal.Header closeButton>
        <KitModal.Title>{coreLocalise('SvgAlt_HomeScreen_Add')}</KitModal.Title>
      </KitModal.Header>
      <KitModal.Body>
        {entries.map(({ icon, title, link }) => (
          <ListItemLink
            key={link}
            link={link}
            title={coreLocalise(title)}
            side={<SvgIcon iconName={icon} />}
          />
        ))}
      </KitModal.Body>
    </KitModal>
  );
}
