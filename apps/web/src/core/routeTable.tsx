import { Navigate, type RouteObject } from 'react-router'
import { NotFoundPage, RouteErrorPage } from './errorPages'
import { GuestOnly } from './guards'
import { lazyRoute, routeEntry } from './routes'

const LoginPage = lazyRoute(() => import('../auth/LoginPage').then((module) => module.LoginPage), ['auth'])

/** Every page of the application, with who may see it. More fixed segments win where several paths match. */
export const routeTable: RouteObject[] = [
  {
    errorElement: <RouteErrorPage />,
    children: [
      { path: '/', element: <Navigate to="/home" replace /> },
      { element: <GuestOnly />, children: [routeEntry('/login', LoginPage, false)] },

      { path: '*', element: <NotFoundPage /> },
    ],
  },
]
