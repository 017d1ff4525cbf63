import type * as React from 'react';
import type { Store } from '../../../src/data/stores/store.ts';
import type { Capability, CapabilityConfig } from '../../../src/records/records.ts';
import type { createCoreApi } from '../../../src/pluginApi/pluginCoreApi.ts';

interface NamedValue {
  parameterName: string;
  value: unknown;
}
interface PartOfRule {
  actionUrl: string;
  namespace: string;
  values?: NamedValue[];
  value?: NamedValue[];
}

interface SharedDependencies {
  sharedNetworkServices(): {
    postAction(action: object): Promise<any>;
    putCapability(capability: Capability): Promise<unknown>;
  };
  sharedCapabilities(): {
    getDeviceCapabilityArray(deviceId: string): CapabilityConfig[];
    getCapabilityByDeviceIdAndCapabilityType(deviceId: string, type: string): CapabilityConfig | undefined;
  };
  sharedDeviceOperations(): {
    autoSelectDevice(pluginId: string, entry?: object, isVirtual?: boolean): string | false;
    setDeviceConfiguration(change: Record<string, Record<string, unknown>>): void;
  };
  sharedScenarios(): {
    createActionDTO(spec: PartOfRule, capabilityId: string): object;
    createCustomTriggerDTO(spec: PartOfRule, capabilityId: string): object;
    getBackendTimeFromShcTime(time: string): string | undefined;
    getShcTimeFromBackendTime(time: string): string | undefined;
  };
  uuid(): string;
}

/** What the app hands to every plug-in's script. */
declare const __api__: {
  core: ReturnType<typeof createCoreApi>;
  sharedDependencies: SharedDependencies;
};
declare const __sys__: { uiFramework: typeof React; storeFramework: { Store: typeof Store } };

export const { core, sharedDependencies: shared } = __api__;
export const { Store: AppStore } = __sys__.storeFramework;
export const appReact = __sys__.uiFramework;

/** Sends an action of the plug-in's own to one of its devices. */
export function act(
  type: string,
  capabilityId: string,
  namespace: string,
  values: object = {},
): Promise<any> {
  const { sharedNetworkServices, uuid } = shared;
  const params = Object.fromEntries(
    Object.entries(values).map(([name, value]) => [name, { type: 'Constant', value }]),
  );
  const target = `/capability/${capabilityId}`;
  return sharedNetworkServices().postAction({ id: uuid(), type, namespace, target, params });
}
