/** Names of design tokens: what a chart is drawn with. */
export interface ChartSet {
  /** Of the series, which take them in turn. */
  colours: readonly string[];
  /** How opaque the area below a curve is: at the top of the chart, and at zero. */
  fadesFrom: number;
  fadesTo: number;
  labels: string;
  grid: string;
  lineWidth: number;
  /** Dashed in place of solid. */
  dashedCrosshair?: boolean;
  /** Pixels, in place of the height that the screen asks for. */
  height?: number;
}

const defaultSet: ChartSet = {
  // Four: the tariffs of a meter and a curve over them.
  colours: ['--chart-green', '--chart-blue', '--chart-orange', '--chart-violet'],
  // The line tells the value: strong areas upon each other turn to mud.
  fadesFrom: 0.4,
  fadesTo: 0.06,
  labels: '--text-muted',
  grid: '--line',
  lineWidth: 2,
};

/** How charts look. It stands apart from their library, which comes with the first chart. */
export const ChartTheme = {
  /** Pixels. A wider screen is a large one. */
  css_breakpoint_pc: 1024,
  default: defaultSet,
  dark: defaultSet,
  blue: {
    ...defaultSet,
    // Its curve is warmth.
    colours: ['--chart-orange', '--chart-blue', '--chart-violet'],
    // In a plan, the area is what one looks for.
    fadesFrom: 1,
    fadesTo: 0.12,
    dashedCrosshair: true,
    height: 160,
  },
  resident: { ...defaultSet, fadesFrom: 1, fadesTo: 0.2 },
};

const sets: Record<string, ChartSet> = {
  blueTheme: ChartTheme.blue,
  blackTheme: ChartTheme.dark,
  homeTheme: ChartTheme.dark,
  virtualResidentTheme: ChartTheme.resident,
};
export const chartSetOf = (themeType = ''): ChartSet => sets[themeType] ?? ChartTheme.default;
