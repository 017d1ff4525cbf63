// Stands in for the package "react" inside plug-ins: they use the app's own instance.
import { appReact } from './host.ts';

export default appReact;
export const { Component, Fragment, createElement, useEffect, useState } = appReact;
