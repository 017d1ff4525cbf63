/*
 * Mounts the app into the element app-wrapper, which must exist by then.
 */
import { createRoot } from 'react-dom/client';
import { Entrance } from './entrance.tsx';

createRoot(document.getElementById('app-wrapper')!).render(<Entrance />);
