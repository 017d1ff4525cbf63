document.getElementById('app-wrapper')!.textContent = 'Brivola';
