import { ListItemMain } from '../ui/lists/listItems.tsx';
import { Markup } from '../ui/markup.tsx';
import './pluginText.css';

/** What a plug-in has to say, in markup of its own. */
export const PluginText = ({ text }: { text?: string }) => (
  <ListItemMain className="plugin_text">
    <Markup text={text} />
  </ListItemMain>
);
