/*
 * Shows a button that opens a film in a dialog over the page. `playVideo` decides whether the
 * dialog and its video element exist at all, so nothing is loaded before the tap. The film's end,
 * the close button, a tap beside it and the dialog's own wish to close share one way out, which
 * pauses first and then hides.
 */
import { Component, createRef, type MouseEvent } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { SvgIcon } from '../svgIcon.tsx';
import { KitModal } from './kitModal.tsx';
import './introVideoPlayer.css';

export interface IntroVideoPlayerProps {
  /** Below the tenant's folder of films. */
  videoUrl: string;
}

/** A button that plays a film over the whole screen. */
export class IntroVideoPlayer extends Component<IntroVideoPlayerProps, { playVideo: boolean }> {
  readonly #video = createRef<HTMLVideoElement>();

  override state = { playVideo: false };

  /**
   * React calls this before it clears the refs of the children, so the film can still be reached.
   */
  override componentWillUnmount(): void {
    this.#pause();
  }

  /** Taken off the page, a film may go on to be heard. */
  #pause(): void {
    this.#video.current?.pause();
  }

  #activateVideo = () => {
    // Films are wider than high; not every web view can be turned.
    (screen.orientation as ScreenOrientation | undefined)?.unlock?.();
    this.setState({ playVideo: true });
  };

  /**
   * Pauses while the ref still holds the element; once the new state is drawn it is null.
   */
  #deactivateVideo = () => {
    this.#pause();
    this.setState({ playVideo: false });
  };

  /**
   * A tap on the close button bubbles up to here and ends the film a second time, which changes
   * nothing more.
   */
  #onTap = (event: MouseEvent) => {
    if (event.target !== this.#video.current) this.#deactivateVideo();
  };

  override render() {
    const { paths, constants, generalStatic } = staticConfig;
    const text = coreLocalise('SmartActionVideoDescription');
    const address = `${paths.resourcesServerIp}/videos/${constants.tenant}/${this.props.videoUrl}`;
    return (
      <div className="intro_video">
        <button type="button" className="intro_video_start" aria-label={text} onClick={this.#activateVideo} />
        <p>{text}</p>
        <KitModal
          show={this.state.playVideo}
          className="video_modal"
          backdrop="static"
          onHide={this.#deactivateVideo}
        >
          <div className="video_container" onClick={this.#onTap}>
            <video
              ref={this.#video}
              src={address}
              controls
              autoPlay
              playsInline
              onEnded={this.#deactivateVideo}
            >
              {coreLocalise('BrowserSupportWarning')}
            </video>
            <button type="button" id="video-controls" className="button_icon" onClick={this.#deactivateVideo}>
              <SvgIcon iconName={generalStatic.System.Cancel} altText="SvgAlt_ButtonCancel" />
            </button>
          </div>
        </KitModal>
      </div>
    );
  }
}
