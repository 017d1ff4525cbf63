import { memo } from 'react';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { convertToDataImage } from './cameraImageHelpers.ts';
import './base64Image.css';

/** A picture as the back end sends it. Behind it, it fills the frame that it doesn't fit. */
export const Base64Image = memo(function Base64Image({ image }: { image: string }) {
  const source = convertToDataImage(image);
  return (
    <img
      className="base64_image"
      src={source}
      style={{ backgroundImage: `url(${source})` }}
      alt={coreLocalise('image is corrupt or unavailable')}
      decoding="async"
    />
  );
});
