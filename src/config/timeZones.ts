/**
 * Builds a table that leads from a group's tag to the zone ids it covers. The helper splits its
 * list at single spaces and puts the region before each name, so 'Denver Boise' under 'America'
 * gives 'America/Denver' and 'America/Boise'. A second space in a row would yield the broken id
 * 'America/'. A name may hold a slash itself: 'Argentina/Buenos_Aires' becomes
 * 'America/Argentina/Buenos_Aires'. Groups that span regions spread several calls into one array,
 * and since order survives both split and spread, whatever is put in front becomes the group's
 * first id. Older spellings such as 'Kiev' stand beside 'Kyiv', so that either one can be matched
 * as plain text.
 */
const inRegion = (region: string, places: string) => places.split(' ').map((place) => `${region}/${place}`);

/**
 * Places whose clocks agree all year, from west to east. The key is also the tag of the group's name. The first id is
 * the one that the unit gets; the others are recognised.
 */
export const timeZones: Record<string, string[]> = {
  TimeZone_Hawaii: ['Pacific/Honolulu'],
  TimeZone_Alaska: inRegion('America', 'Anchorage Juneau Nome Sitka'),
  TimeZone_Pacific: inRegion('America', 'Los_Angeles Tijuana'),
  TimeZone_Vancouver: ['America/Vancouver'],
  TimeZone_Arizona: inRegion('America', 'Phoenix Hermosillo'),
  TimeZone_Mountain: inRegion('America', 'Denver Boise'),
  TimeZone_Edmonton: ['America/Edmonton'],
  TimeZone_Central: ['America/Chicago'],
  TimeZone_Winnipeg: ['America/Winnipeg'],
  TimeZone_Mexico: inRegion('America', 'Mexico_City Costa_Rica El_Salvador Guatemala Managua Monterrey'),
  TimeZone_Eastern: inRegion('America', 'New_York Detroit Toronto Montreal'),
  TimeZone_Bogota: inRegion('America', 'Bogota Guayaquil Jamaica Lima Panama'),
  TimeZone_Atlantic: [...inRegion('America', 'Halifax Moncton'), 'Atlantic/Bermuda'],
  TimeZone_Caracas: inRegion('America', 'Caracas La_Paz Manaus Puerto_Rico Santo_Domingo'),
  TimeZone_Santiago: ['America/Santiago'],
  TimeZone_Newfoundland: ['America/St_Johns'],
  TimeZone_SaoPaulo: [
    ...inRegion('America', 'Sao_Paulo Argentina/Buenos_Aires Buenos_Aires Bahia Fortaleza Montevideo'),
  ],
  TimeZone_Azores: ['Atlantic/Azores'],
  TimeZone_Reykjavik: ['Atlantic/Reykjavik', ...inRegion('Africa', 'Abidjan Accra Dakar'), 'Etc/UTC', 'UTC'],
  TimeZone_London: [
    ...inRegion('Europe', 'London Dublin Guernsey Isle_of_Man Jersey Lisbon Belfast'),
    ...inRegion('Atlantic', 'Canary Faroe Faeroe Madeira'),
  ],
  TimeZone_Berlin: [
    ...inRegion(
      'Europe',
      'Berlin Amsterdam Andorra Belgrade Bratislava Brussels Budapest Busingen Copenhagen',
    ),
    ...inRegion(
      'Europe',
      'Gibraltar Ljubljana Luxembourg Madrid Malta Monaco Oslo Paris Podgorica Prague Rome',
    ),
    ...inRegion(
      'Europe',
      'San_Marino Sarajevo Skopje Stockholm Tirane Vaduz Vatican Vienna Warsaw Zagreb Zurich',
    ),
    'Africa/Ceuta',
    'Arctic/Longyearbyen',
  ],
  TimeZone_Lagos: inRegion('Africa', 'Lagos Algiers Douala Kinshasa Luanda Tunis'),
  TimeZone_Athens: [
    ...inRegion(
      'Europe',
      'Athens Bucharest Chisinau Helsinki Kyiv Kiev Mariehamn Riga Sofia Tallinn Vilnius',
    ),
    'Asia/Nicosia',
  ],
  TimeZone_Cairo: ['Africa/Cairo'],
  TimeZone_Jerusalem: ['Asia/Jerusalem'],
  TimeZone_Johannesburg: [
    ...inRegion('Africa', 'Johannesburg Gaborone Harare Khartoum Lusaka Maputo Tripoli Windhoek'),
    'Europe/Kaliningrad',
  ],
  TimeZone_Istanbul: [
    ...inRegion('Europe', 'Istanbul Minsk Moscow Simferopol Volgograd'),
    ...inRegion('Asia', 'Amman Baghdad Bahrain Damascus Kuwait Qatar Riyadh'),
    ...inRegion('Africa', 'Addis_Ababa Nairobi'),
  ],
  TimeZone_Tehran: ['Asia/Tehran'],
  TimeZone_Dubai: [...inRegion('Asia', 'Dubai Baku Muscat Tbilisi Yerevan'), 'Europe/Samara'],
  TimeZone_Kabul: ['Asia/Kabul'],
  TimeZone_Karachi: inRegion('Asia', 'Karachi Almaty Ashgabat Dushanbe Samarkand Tashkent Yekaterinburg'),
  TimeZone_Delhi: inRegion('Asia', 'Kolkata Calcutta Colombo'),
  TimeZone_Kathmandu: inRegion('Asia', 'Kathmandu Katmandu'),
  TimeZone_Dhaka: inRegion('Asia', 'Dhaka Bishkek Omsk Thimphu'),
  TimeZone_Yangon: inRegion('Asia', 'Yangon Rangoon'),
  TimeZone_Bangkok: inRegion('Asia', 'Bangkok Ho_Chi_Minh Saigon Jakarta Krasnoyarsk Novosibirsk Phnom_Penh'),
  TimeZone_Singapore: [
    ...inRegion('Asia', 'Singapore Hong_Kong Irkutsk Kuala_Lumpur Macau Manila Shanghai Taipei Ulaanbaatar'),
    'Australia/Perth',
  ],
  TimeZone_Tokyo: inRegion('Asia', 'Tokyo Pyongyang Seoul Yakutsk'),
  TimeZone_Darwin: ['Australia/Darwin'],
  TimeZone_Adelaide: inRegion('Australia', 'Adelaide Broken_Hill'),
  TimeZone_Brisbane: ['Australia/Brisbane', 'Asia/Vladivostok', 'Pacific/Guam', 'Pacific/Port_Moresby'],
  TimeZone_Sydney: inRegion('Australia', 'Sydney Canberra Hobart Melbourne'),
  TimeZone_Noumea: ['Pacific/Noumea', 'Pacific/Guadalcanal', 'Asia/Magadan', 'Asia/Sakhalin'],
  TimeZone_Auckland: ['Pacific/Auckland', 'Antarctica/McMurdo'],
  TimeZone_Fiji: ['Pacific/Fiji', 'Pacific/Majuro', 'Asia/Kamchatka'],
  TimeZone_Tonga: ['Pacific/Tongatapu', 'Pacific/Apia'],
};
