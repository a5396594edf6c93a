@echo off
rem The same as orvel.sh, for Windows.
setlocal

:start
set "current="
set "previous="
for /f "usebackq delims=" %%v in ("%~dp0version") do call :read %%v
"%~dp0versions\%current%\node.exe" "%~dp0versions\%current%\shell\main.js" %*
set "code=%errorlevel%"

if %code% equ 75 goto start
if %code% equ 0 exit /b 0
if not defined previous exit /b %code%
set "tried=%current% %previous%"
set "current="
set "previous="
for /f "usebackq delims=" %%v in ("%~dp0version") do call :read %%v
if not "%current% %previous%"=="%tried%" exit /b %code%

>"%~dp0version.new" echo %previous%
move /y "%~dp0version.new" "%~dp0version" >nul
if errorlevel 1 exit /b %code%
goto start

:read
if defined current (set "previous=%1") else set "current=%1"
exit /b
