// Everything that waits behind the sign-in. The wiring comes first: the first drawing asks the stores by name.
import './startupWiring.ts';

export { AppRouter } from './routes/appRouter.tsx';
export { fetchHomeScreen } from './routes/screenNamed.ts';
