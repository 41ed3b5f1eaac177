import { defineFeature } from '@web/shell/features'

export default defineFeature({
  routes: [
    {
      path: '/login',
      name: 'login',
      component: () => import('./signIn/LoginPage.vue'),
      meta: { title: '登录 - kovra' },
    },
    { path: '/register', name: 'register', component: () => import('./registration/Register.vue') },
    {
      path: '/forgetpassword',
      name: 'forget',
      component: () => import('./passwordReset/ForgetPassword.vue'),
    },
  ],
})
