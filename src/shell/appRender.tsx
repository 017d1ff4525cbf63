import { createRoot } from 'react-dom/client';
import { AppRouter } from './routes/appRouter.tsx';

createRoot(document.getElementById('app-wrapper')!).render(<AppRouter />);
