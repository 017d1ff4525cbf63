/** One requirement of a template: any of the plug-ins or kinds of device meets it. */
export const createRequiredPlugins = (
  plugins: readonly string[],
  Number = 1,
): { Number: number; Plugin: string }[] => plugins.map((Plugin) => ({ Number, Plugin }));
