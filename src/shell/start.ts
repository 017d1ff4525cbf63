// The start of the app, from top to bottom. Each module does its work when it is loaded, once, and the order counts.
import './wholePage.ts';
import './olderWebViews.ts';
import './contentPolicy.ts';
import './startupLog.ts';
import './startupEventHooks.ts';
import './doubleTaps.ts';
import './lostFocus.ts';
import './orientationClasses.ts';
import './appRender.tsx';
