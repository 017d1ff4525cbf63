// Node speaks the language of the machine.
Object.defineProperty(navigator, 'language', { value: 'en-US' });
