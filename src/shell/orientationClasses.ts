import { isLandscapeMode } from '../signIn/environmentChecks.ts';

/** In a turn of its own: when the event comes, the web view may still report the old orientation. */
function update(): void {
  setTimeout(() => {
    const landscape = isLandscapeMode();
    document.documentElement.classList.toggle('landscape', landscape);
    document.documentElement.classList.toggle('portrait', !landscape);
  });
}

window.addEventListener('orientationchange', update);
update();
