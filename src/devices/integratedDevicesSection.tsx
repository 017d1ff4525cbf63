/*
 * Draws a headed list of the devices integrated behind the given one, with a row for each that
 * leads on to a further page.
 */
import { getIntegratedDeviceForDevice } from '../data/domain/deviceHelpers.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { DeviceListItem } from '../tiles/deviceListItem.tsx';
import { RowList } from '../ui/lists/rowList.tsx';
import { SectionHeaderSmall } from '../ui/lists/sectionHeaders.tsx';

/** The devices behind one that stands for several, such as the radiators of a room. */
export function IntegratedDevicesSection({ deviceId }: { deviceId: string }) {
  const devices = getIntegratedDeviceForDevice(deviceId);
  // Without this return the heading would stand above an empty list.
  if (devices.length === 0) return null;
  return (
    <section>
      <SectionHeaderSmall>{coreLocalise('IntegratedDevicesTag')}</SectionHeaderSmall>
      <RowList>
        {devices.map((device) => (
          <DeviceListItem
            key={device.id}
            device={device}
            infoHidden
            locationHidden
            buttonNext
            singleRow={devices.length === 1}
          />
        ))}
      </RowList>
    </section>
  );
}
