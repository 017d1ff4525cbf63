/*
 * Lays out the details of one service: name and navigation in the header, then status,
 * description, the caller's own content and the links. It holds no state and decides nothing about
 * the service; what is optional in the props simply drops out of the page.
 */
import type { ReactNode } from 'react';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { InfoLink } from '../../plugins/servicePluginHelpers.ts';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { ServiceStatusIndicator, serviceStatusText } from '../../ui/lists/serviceStatusIndicator.tsx';
import { MainContentFrame, MainContentWithSides, PageHeader } from '../../ui/pages/pageElements.tsx';
import { SvgButton } from '../../ui/svgButton.tsx';
import { InfoLinkItem } from './infoLinkItem.tsx';

interface ServiceDetailsLayoutProps {
  name: string;
  status?: string;
  title: string;
  description: string;
  settingsUrl?: string;
  /**
   * Each linkTag becomes a React key, so the tags within one list have to differ.
   */
  links: InfoLink[];
  children?: ReactNode;
}

/**
 * Without a settingsUrl the header has no settings button. Back leads to the services overview by
 * name, not to whichever page came before. The status is drawn twice, as indicator and as word,
 * and only the word is read out.
 */
export function ServiceDetailsLayout(props: ServiceDetailsLayoutProps) {
  const { name, status, title, description, settingsUrl, links, children } = props;
  return (
    <>
      <PageHeader
        title={name}
        action={
          settingsUrl && (
            <SvgButton icon="settings" onClick={() => NavigationHistoryCache.goTo(settingsUrl)} />
          )
        }
      >
        <SvgButton icon="back" onClick={() => NavigationHistoryCache.goBackTo('/servicesOverview')} />
      </PageHeader>
      <MainContentFrame>
        <MainContentWithSides
          className="list_item"
          side={
            // Its word stands beside it.
            <span aria-hidden>
              <ServiceStatusIndicator status={status} />
            </span>
          }
        >
          {serviceStatusText(status)}
        </MainContentWithSides>
        <ListItemMain title={title} isTopLevel>
          <p>{description}</p>
        </ListItemMain>
        {children}
        {links.map((link) => (
          <InfoLinkItem key={link.linkTag} link={link} />
        ))}
      </MainContentFrame>
    </>
  );
}
