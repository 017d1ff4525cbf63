import './shell/start.ts';
