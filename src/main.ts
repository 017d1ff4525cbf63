import './styles/main.css';
import './shell/start.ts';
