/** The class by which styles, also those of plug-ins, tell the pages apart. */
export const pageName = (path: string): string => `page_name_${path.split('/')[1]}`;
