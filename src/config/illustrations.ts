const animations = 'images/GR_ORX_FTU_Animations';
const drawings = 'images/svg_single';
const pictures = 'images/illustrations';

/** An animated illustration is a page of its own, in its own folder. */
const weather = (name: string) => `${drawings}/weather/GR_ORX_WEATHER_${name}/GR_ORX_WEATHER_${name}.html`;

const homeSetup = (step: number) => {
  const name = `GR_ORX_FTU_HomeSetup_Step0${step}`;
  return `${animations}/${name}/${name}.html`;
};

/** The page of each question about the home. It shows an answer through functions of its window. */
export const homeSetupPages = {
  house: homeSetup(1),
  people: homeSetup(2),
  floors: homeSetup(3),
  size: homeSetup(4),
};

/** Addresses of the pages that screens show in a frame, and of their pictures. */
export const illustrations = {
  // First steps with a unit
  gettingStarted: `${animations}/ani_FTU2_GettingStarted/ani_FTU2_GettingStarted.html`,
  stackingModules: `${pictures}/stacking-modules.svg`,
  powerAnimation: `${animations}/export_power_cable/ani_ftu8-plug_in_cable_no_lan_responsive.html`,
  network: `${animations}/export_lan_cable/plug_in_network_cable.html`,
  localNetwork: `${animations}/ani_ftu47-plug_in_network_power_cable/ani_ftu47-plug_in_network_power_cable.html`,
  registering: `${animations}/ani_FTU2_Registering_1024x3072/ani_FTU2_Registering_1024x3072.html`,
  updating: `${animations}/updating/FTU2_14a_SystemUpdating.html`,
  register: `${animations}/ready_for_pairing/FTU2_14b_ReadyForPairing.html`,
  buttonGreenOrange: `${animations}/button_green_orange/ani_FTU2_3-shc_button_green_orange.html`,
  buttonPressGreen: `${animations}/button_press_green/ftu2_16_2-shc_button_press_green_blinking.html`,
  buttonPressOrange: `${animations}/button_press_orange/ftu2_3-shc_button_press_orange.html`,
  shcqCompatible: `${animations}/shcq_compatible/ani_FTU2_18_SHC2_Compatible.html`,
  shcqIncompatible: `${animations}/shcq_incompatible/ani_FTU2_19_SHC2_Incompatible.html`,
  vshcIncompatibleAnimation: `${animations}/ani_Tavolu_vshc_incompatible/ani_vshc_incompatible.html`,
  productImageShcQ: `${pictures}/unit.svg`,
  productImageShcC: `${pictures}/unit-classic.svg`,
  lanCable: `${pictures}/lan-cable.svg`,
  noLanCable: `${pictures}/no-lan-cable.svg`,
  migrationImage: 'images/landing-rooms.svg',

  // Wi-Fi and network
  prepareWifi: `${drawings}/MN4_36-shc_prepare_wifi/MN4_36-shc_prepare_wifi.html`,
  couldNotConnect: `${animations}/ftu14-shc_button_pressed_neutral/ani_ftu14-shc_button_pressed.html`,
  bluetooth: `${pictures}/bluetooth.svg`,
  geolocation: `${pictures}/location.svg`,
  connectedWired: `${pictures}/wired.svg`,
  connectedWireless: `${pictures}/wireless.svg`,
  noInternetConnection: `${pictures}/no-internet.svg`,

  // A driver on its way to the unit. The end of each name is a kind of unit; a virtual one looks like a modern one.
  installationStartedClassic: `${drawings}/driver_install/started_classic/ani_SHCC_DriverInst.html`,
  installationStartedQuorel: `${drawings}/driver_install/started_quorel/ani_SHCQ_DriverInst.html`,
  installationStartedVirtual: `${drawings}/driver_install/started_quorel/ani_SHCQ_DriverInst.html`,
  installationCompletedClassic: `${drawings}/driver_install/completed_classic/ani_SHCC_DriverInst_complete.html`,
  installationCompletedQuorel: `${drawings}/driver_install/completed_quorel/ani_SHCQ_DriverInst_complete.html`,
  installationCompletedVirtual: `${drawings}/driver_install/completed_quorel/ani_SHCQ_DriverInst_complete.html`,

  /** The home screen shows the first one. */
  weatherType: [
    `${drawings}/weather/GR_ORX_WEATHER_0_Katze/GR_ORX_WEATHER_0b_Katze.html`,
    ...['1_Perfect', '2_Bright', '3_Fog', '4_Ice', '5_Storm', '6_Hail', '7_Rain'].map(weather),
    ...['8_Snow', '9_Rain-Snow', '10_Sand', '11_Clouds', '12_VeryCloudy'].map(weather),
  ],

  // Wizards and insights
  clock: `${pictures}/clock.svg`,
  lamp: `${pictures}/lamp.svg`,
  gatheringDataImage: `${pictures}/gathering-data.svg`,

  /** Stand in for a value that is still on its way. */
  html: { ANIMATED_DOTS: '<span class="animated_dots"><i>.</i><i>.</i><i>.</i></span>' },
};
