/** Takes the place of the service's address while there is no service. Browsers refuse this port, whoever listens there. */
export const NO_SERVICE = 'http://127.0.0.1:1'
