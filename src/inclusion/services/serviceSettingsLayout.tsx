/*
 * Lays out the settings of one service: what its plug-in brings, then the caller's content,
 * version information, a failure notice and the means to delete it. It keeps no state of its own;
 * the caller runs the deletion and reports its course through pending and hasFailed.
 */
import { createElement, type ReactNode } from 'react';
import { PluginBoundary } from '../../plugins/pluginBoundary.tsx';
import { getCustomSettingsServiceContent } from '../../plugins/servicePluginHelpers.ts';
import type { PluginRecord } from '../../records/pluginRecord.ts';
import type { Product } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { SectionHeaderSmall } from '../../ui/lists/sectionHeaders.tsx';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { Header } from '../../ui/pages/header.tsx';
import { MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { InfoLinkItem } from './infoLinkItem.tsx';
import { SaveDeleteButtons } from './saveDeleteButtons.tsx';

interface ServiceSettingsLayoutProps {
  plugin?: PluginRecord;
  product?: Product;
  versionLink?: { url?: string; tag: string };
  /**
   * Without this callback there is no delete button at all.
   */
  onDelete?: () => void;
  /** Being removed. */
  pending?: boolean;
  /** It could not be removed. */
  hasFailed?: boolean;
  children?: ReactNode;
}

export function ServiceSettingsLayout(props: ServiceSettingsLayoutProps) {
  const { plugin, product, versionLink, onDelete, pending, hasFailed, children } = props;
  // Empty when the plug-in brings no settings content; the section is then skipped, along with its
  // boundary.
  const settings = getCustomSettingsServiceContent(plugin);
  // The plug-in's component goes through createElement because its variable starts with a
  // lower-case letter: JSX would take such a tag for an HTML element. The boundary wraps only this
  // part, apart from the version, the error banner and the delete button around it.
  return (
    <>
      <Header localisedTitle={coreLocalise('SettingsPageHeader')} />
      <MainContentFrame>
        {settings && (
          <PluginBoundary>
            {createElement(settings, { localisationMetadata: plugin?.localization, plugin, product })}
          </PluginBoundary>
        )}
        {children}
        {versionLink && (
          <>
            <SectionHeaderSmall>{coreLocalise('InfoTag')}</SectionHeaderSmall>
            <InfoLinkItem link={versionLink} />
          </>
        )}
        {hasFailed && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
        {onDelete && (
          <SaveDeleteButtons
            title={coreLocalise('ServiceDeletionModalTitleTag')}
            description={coreLocalise('ServiceDeleteConfirmBodyTag')}
            buttonName={coreLocalise('ServicesDeleteButton')}
            deleteCallback={onDelete}
          />
        )}
      </MainContentFrame>
      <PendingOverlay showOverlay={pending} pendingText="DeleteServicePendingModal" />
    </>
  );
}
