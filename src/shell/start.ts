// The start of the app, from top to bottom. Each module does its work when it is loaded, once, and the order counts:
// the first render asks the stores by name.
import './startupEventHooks.ts';
import './startupWiring.ts';
import './orientationClasses.ts';
import './appRender.tsx';
