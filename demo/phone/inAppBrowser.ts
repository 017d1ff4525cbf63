import { generalStatic } from '../../src/config/generalStatic.ts';
import type {
  InAppBrowser,
  InAppBrowserEvent,
  InAppBrowserEventType,
  InAppBrowserWindow,
} from '../../src/phone/phone.ts';
import { fromBase64 } from '../../src/text/base64Text.ts';
import { notes } from './notes.ts';

const styles = `
.demo_browser { box-sizing: border-box; width: min(100%, 48rem); height: 100%; max-width: none; max-height: none;
  margin: 0 auto; padding: 0; border: 0; background: light-dark(#fff, #1c1c1e); color-scheme: light dark; }
.demo_browser[open] { display: flex; flex-direction: column; }
.demo_browser::backdrop { background: rgb(0 0 0 / 50%); }
.demo_browser header { display: flex; align-items: center; gap: 12px; padding: 4px 16px; font: 15px system-ui;
  border-bottom: 1px solid light-dark(#ddd, #444); }
.demo_browser header span { flex: 1; overflow: hidden; text-overflow: ellipsis; white-space: nowrap; }
.demo_browser button { min-width: 44px; min-height: 44px; border: 0; background: none; color: inherit; font: inherit; }
.demo_browser iframe { flex: 1; border: 0; background: #fff; }
.demo_browser iframe:not(.current) { display: none; }`;

/** The page's own: the app later sends new windows to the in-app browser. */
const openTab = window.open.bind(window);

/**
 * The app's own "data:" pages do nothing but post their form. A real in-app browser runs the script that does so; in a
 * frame the content policy of the app's page holds for them, too.
 */
function postForm({ contentDocument }: HTMLIFrameElement, address: string): void {
  const page = new DOMParser().parseFromString(fromBase64(address.split(',')[1]!)!, 'text/html');
  const form = contentDocument!.importNode(page.forms[0]!, true);
  contentDocument!.body.append(form);
  form.submit();
}

/** Where a frame stands. An error page doesn't tell. */
function addressOf(frame: HTMLIFrameElement): string | undefined {
  try {
    return frame.contentWindow?.location.href;
  } catch {
    return undefined;
  }
}

class BrowserWindow implements InAppBrowserWindow {
  readonly #dialog = document.createElement('dialog');
  readonly #place = document.createElement('span');
  readonly #listeners = new Map<InAppBrowserEventType, Set<(event: InAppBrowserEvent) => void>>();
  #frame: HTMLIFrameElement;
  #address: string;
  #closed = false;

  constructor(address: string, options: string) {
    this.#address = address;
    this.#dialog.className = 'demo_browser';
    this.#dialog.setAttribute('closedby', 'none');
    this.#dialog.setAttribute('aria-label', 'In-app browser');
    this.#dialog.addEventListener('cancel', (event) => {
      event.preventDefault();
      this.close();
    });
    if (!options.includes('toolbar=no')) this.#dialog.append(this.#createBar());
    // At the very end of the page: the app takes the first frame for its illustration.
    document.body.append(this.#dialog);
    this.#frame = this.#createFrame();
    this.#dialog.append(this.#frame);
    if (address.startsWith('data:')) postForm(this.#frame, address);
    else this.#frame.src = address;
    if (!options.includes('hidden=yes')) this.show();
    // The app adds its listeners once it has the window.
    setTimeout(() => {
      this.#report({ type: 'loadstart', url: address });
      if (address.startsWith('data:')) this.#report({ type: 'loadstop', url: address });
    });
  }

  get isOpen(): boolean {
    return !this.#closed;
  }

  addEventListener(type: InAppBrowserEventType, listener: (event: InAppBrowserEvent) => void): void {
    if (!this.#listeners.has(type)) this.#listeners.set(type, new Set());
    this.#listeners.get(type)!.add(listener);
  }

  show(): void {
    if (!this.#closed && !this.#dialog.open) this.#dialog.showModal();
  }

  hide(): void {
    this.#dialog.close();
  }

  close(): void {
    if (this.#closed) return;
    this.#closed = true;
    this.#dialog.remove();
    setTimeout(() => this.#tell({ type: 'exit', url: this.#address }));
  }

  /** As after a failed load: the error, then the end of the loading. */
  fail(code: number): void {
    this.#report({ type: 'loaderror', url: this.#address, code, message: 'The page could not be loaded' });
    this.#report({ type: 'loadstop', url: this.#address });
  }

  #createBar(): HTMLElement {
    const bar = document.createElement('header');
    const done = document.createElement('button');
    done.type = 'button';
    done.textContent = '✕';
    done.setAttribute('aria-label', 'Close');
    done.addEventListener('click', () => this.close());
    bar.append(this.#place, done);
    return bar;
  }

  #createFrame(): HTMLIFrameElement {
    const frame = document.createElement('iframe');
    frame.className = 'current';
    frame.title = 'In-app browser';
    frame.addEventListener('load', () => this.#onLoad(frame));
    return frame;
  }

  #onLoad(frame: HTMLIFrameElement): void {
    if (frame !== this.#frame) return;
    const address = addressOf(frame);
    if (address === 'about:blank') return;
    if (address === undefined) {
      this.fail(generalStatic.internetConnectionError);
      return;
    }
    this.#place.textContent = new URL(address).host;
    this.#keepHistoryClean(frame);
    // Only now is the address known to which a page led.
    if (address !== this.#address) this.#report({ type: 'loadstart', url: address });
    this.#address = address;
    this.#report({ type: 'loadstop', url: this.#address });
  }

  /**
   * A frame that moves on adds to the history of the app's page, where each entry would later swallow a back press.
   * The first page of a new frame adds none: so each page gets a frame of its own.
   */
  #keepHistoryClean(frame: HTMLIFrameElement): void {
    const redirect = (event: Event) => {
      const leaving =
        event.type === 'submit'
          ? (event.target as HTMLFormElement)
          : (event.target as Element).closest?.<HTMLAnchorElement>('a[href]');
      if (!leaving || event.defaultPrevented) return;
      const next = this.#createFrame();
      next.name = `demo-browser-${performance.now()}`;
      leaving.target = next.name;
      frame.classList.remove('current');
      this.#frame = next;
      frame.after(next);
      next.addEventListener('load', () => addressOf(next) !== 'about:blank' && frame.remove());
    };
    frame.contentWindow!.addEventListener('submit', redirect);
    frame.contentWindow!.addEventListener('click', redirect);
  }

  #report(event: InAppBrowserEvent): void {
    if (!this.#closed) this.#tell(event);
  }

  #tell(event: InAppBrowserEvent): void {
    for (const listener of this.#listeners.get(event.type) ?? []) listener(event);
  }
}

let current: BrowserWindow | undefined;

export const currentWindow = (): BrowserWindow | undefined => (current?.isOpen ? current : undefined);

/** A tab of the desktop browser; under test the address is only noted. */
function openOutside(address: string): void {
  if (!navigator.webdriver) openTab(address, '_blank', 'noopener');
}

export const inAppBrowser: InAppBrowser = {
  open(address, target, options = '') {
    notes.opened.push({ address, target });
    if (target === '_system') {
      openOutside(address);
      return { addEventListener() {}, show() {}, hide() {}, close() {} };
    }
    if (!document.querySelector('style.demo_browser_styles')) {
      const style = document.createElement('style');
      style.className = 'demo_browser_styles';
      style.textContent = styles;
      document.head.append(style);
    }
    currentWindow()?.close();
    current = new BrowserWindow(address, options);
    return current;
  },
};
